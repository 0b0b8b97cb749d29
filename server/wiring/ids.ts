// Phones remember ids through a restart of the server. The seeds have the same ones after every start; what comes about
// later has ids that were never given before.

let last = 0
export const newId = () => ++last
export const endSeeding = () => void (last = Date.now())
