/** All drawings of the icon table as one SVG picture; the build makes it. */
declare module 'virtual:icons' {
  const sprite: string
  export default sprite
}
