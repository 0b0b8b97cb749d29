/** The identity cards that this server can read from a photo; the photos are drawn from these lines. */
export const identityCards = [
  { photo: '/static/seed/idcard-01.png', Name: '王德福', IdNum: '320102194203080014' },
  { photo: '/static/seed/idcard-02.png', Name: '王小明', IdNum: '320101201409160032' },
]
