import { brand, disc, drawing } from './draw'

const [WIDTH, HEIGHT, FRAMES] = [1242, 800, 60]
const [REACH, LOOP] = [400, 230]

/** An eight on its side, of which a fifth is seen at a time. */
const eight = {
  ty: 'gr',
  it: [
    {
      ty: 'sh',
      ks: {
        a: 0,
        k: {
          c: true,
          v: [[0, 0], [REACH, 0], [0, 0], [-REACH, 0]],
          i: [[-LOOP, LOOP], [0, -LOOP], [LOOP, LOOP], [0, -LOOP]],
          o: [[LOOP, -LOOP], [0, LOOP], [-LOOP, -LOOP], [0, LOOP]],
        },
      },
    },
    { ty: 'tm', s: { a: 0, k: 0 }, e: { a: 0, k: 20 }, o: { a: 1, k: [{ t: 0, s: [0], i: { x: [1], y: [1] }, o: { x: [0], y: [0] } }, { t: FRAMES, s: [360] }] } },
    { ty: 'tr', p: { a: 0, k: [0, 0] }, a: { a: 0, k: [0, 0] }, s: { a: 0, k: [100, 100] }, r: { a: 0, k: 0 }, o: { a: 0, k: 100 } },
  ],
}

const STOPS = 20
/** Once around the middle of one half. */
function circle(x: number) {
  return Array.from({ length: STOPS + 1 }, (_, at): [number, [number, number]] => {
    const angle = at / STOPS * 2 * Math.PI
    return [at * FRAMES / STOPS, [x + 60 * Math.cos(angle), HEIGHT / 2 + 60 * Math.sin(angle)]]
  })
}

/** A portrait is being worked out: two dots turn while a line sweeps around them. */
export default drawing({ width: WIDTH, height: HEIGHT, rate: 30, frames: FRAMES }, [
  { shape: eight, stroke: { color: brand, width: 52 }, position: [WIDTH / 2, HEIGHT / 2] },
  ...[-1, 1].map(side => ({ shape: disc(90), fill: brand, position: { steps: circle(WIDTH / 2 + side * REACH / 2), even: true } })),
])
