// Generates the covers, the music and the voice messages in this folder. Needs ffmpeg.
//   node local-backend/media/makeCoversAndMusic.mjs          all files (takes some minutes)
//   node local-backend/media/makeCoversAndMusic.mjs track-1  only files whose names start with this
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

/**
 * Samples per second and channel. Every sound function turns seconds into array positions with it,
 * and withSound passes it to ffmpeg, because raw samples carry no header that tells the rate.
 */
const SAMPLE_RATE = 44100;
const TAU = 2 * Math.PI;

// ------------------------------------------------------------------------------------------------------------ Contents

/** Colours by time of day: the sky from top to horizon (three), the sun, the clouds, the farthest and the nearest hill. */
const HOURS = {
  night: ['#0a1030', '#182a55', '#3d5580', '#f1f3ff', '#3f6f78', '#2c4068', '#080c1c'],
  blue: ['#26356b', '#5a6ea6', '#d6a9a6', '#ffe9cf', '#8a86b4', '#6a7099', '#161a33'],
  dawn: ['#4f6299', '#c99bab', '#ffc79a', '#fff0cf', '#f3b7a4', '#a88ca6', '#2a2945'],
  morning: ['#6ea3c4', '#b4d0d3', '#f8ead0', '#fffbea', '#fdf6e6', '#a3bcc0', '#2c4a4c'],
  jade: ['#9fbfb4', '#cfdfd0', '#f4f0dd', '#fffdf0', '#f6f7ec', '#a5c2b2', '#274840'],
  gold: ['#d08a56', '#f0b96f', '#ffe6ad', '#fffbe2', '#ffd99b', '#cc9464', '#46291f'],
  dusk: ['#2c2658', '#8a4f82', '#f18d83', '#ffd6ad', '#c56a86', '#7c5588', '#1b1631'],
  lilac: ['#8288c0', '#c3b3d9', '#f8dbe0', '#fff6f2', '#ead0e4', '#a69bc6', '#39365f'],
};

/** `sun`: position from the left and from the top. `water`: height of the shore. `seed`: varies the shape of the hills. */
const COVERS = [
  { hour: 'dawn', sun: [0.5, 0.4], seed: 31 },
  { hour: 'gold', sun: [0.5, 0.44], seed: 32, water: 0.62 },
  { hour: 'morning', sun: [0.64, 0.26], seed: 33, water: 0.5 },
  { hour: 'blue', sun: [0.36, 0.34], seed: 34 },
  { hour: 'jade', sun: [0.5, 0.3], seed: 35 },
  { hour: 'night', sun: [0.5, 0.28], seed: 36, water: 0.64 },
];

/**
 * The sound functions can be named here before their definitions because function declarations are
 * hoisted; an arrow function in a const further down would fail at this point.
 */
const TRACKS = [
  { seconds: 120, sound: kalimba },
  { seconds: 108, sound: bowls },
  { seconds: 150, sound: shore },
  { seconds: 132, sound: rain },
  { seconds: 96, sound: temple },
  { seconds: 180, sound: drone },
];

/** Voice messages: short parts of a track, compressed like the recordings of a phone. */
const RECORDINGS = [
  { seconds: 7, of: 'track-1.m4a', from: 4 },
  { seconds: 23, of: 'track-5.m4a', from: 10 },
];

// -------------------------------------------------------------------------------------------------------------- Images

async function picture(name, width, height, scene) {
  if (!make(name)) return;
  const frame = paint(scene, width, height);
  await ffmpeg([...rawFrames(width, height), '-i', 'pipe:0', '-q:v', '4', here(name)], [frame]);
}

/** An image as red, green and blue bytes. */
function paint(scene, width, height) {
  const [top, middle, horizon, light, cloud, far, near] = HOURS[scene.hour].map(rgb);
  // Sizes follow the height: a cover 600 pixels high gets a sun with a radius of 27 pixels.
  const sun = { x: scene.sun[0] * width, y: scene.sun[1] * height, size: height * 0.045 };
  // Without water the shore is the full height, so the loop below paints all rows and reflect has
  // none left to draw.
  const shore = Math.round((scene.water ?? 1) * height);
  const ridges = hills(scene, width, height);
  // Positive only for a dark upper sky, and it sets how bright the stars are. The top colour of
  // night sums to 0.29, which gives 0.76; that of dawn sums to 1.29, which gives a negative number
  // and no stars.
  const darkness = 1 - (top[0] + top[1] + top[2]) / 1.2;
  const picture = new Float32Array(width * height * 3);

  const skyAt = (x, y) => {
    // Runs from 0 at the top to 1 where the horizon colour is reached: at the waterline, or at 72%
    // of the height if there is no water.
    const down = Math.min(1, y / (height * (scene.water ?? 0.72)));
    let colour = down < 0.5 ? blend(top, middle, down * 2) : blend(middle, horizon, down * 2 - 1);
    const cover = clouds(x / height, y / height, scene.seed) * (1 - down * 0.6);
    colour = blend(colour, cloud, cover * 0.55);
    if (darkness > 0) colour = blend(colour, light, star(x, y, scene.seed) * darkness * (1 - down));
    const distance = Math.hypot(x - sun.x, y - sun.y) / sun.size;
    // A wide glow that is strongest in the centre (0.75) and has halved at three sun radii.
    colour = blend(colour, light, 0.75 / (1 + (distance * distance) / 9));
    // The disc itself. The product is half the number of pixels inside the rim, so the edge
    // softens over two pixels instead of showing steps.
    return blend(colour, light, clamp((1 - distance) * sun.size * 0.5));
  };

  for (let y = 0; y < shore; y++) {
    for (let x = 0; x < width; x++) {
      // Start at the nearest hill that covers the whole pixel: everything behind it is hidden.
      const front = ridges.findLastIndex((ridge) => y - ridge[x] >= 0.5);
      // The horizon colour is only a placeholder here: the hill at front covers the pixel
      // completely and replaces it in the first round of the loop.
      let colour = front < 0 ? skyAt(x, y) : horizon;
      for (let index = Math.max(0, front); index < ridges.length; index++) {
        const below = y - ridges[index][x];
        if (below < -0.5) continue;
        const nearness = (index + 1) / ridges.length;
        // Mist thickens from the ridge downwards over 16% of the height. It reaches at most 21% on
        // the nearest hill, and 60% on the farthest of five.
        const mist = (1 - nearness * 0.7) * clamp(below / (height * 0.16)) * 0.7;
        const hill = blend(blend(far, near, nearness ** 1.4), horizon, mist);
        // The share of the pixel below the ridge smooths the outline: with the ridge at 100.3, row
        // 100 gets 20% hill and row 101 gets all of it.
        colour = blend(colour, hill, clamp(below + 0.5));
      }
      const place = (y * width + x) * 3;
      [picture[place], picture[place + 1], picture[place + 2]] = colour;
    }
  }
  // Has to follow the loop, since the water copies its colours from the finished rows above the
  // shore.
  reflect(picture, width, height, shore, near);
  return toBytes(picture, width);
}

/** For each range of hills, from far to near, the row of its upper edge in every column. */
function hills({ seed, water }, width, height) {
  const count = water ? 3 : 5;
  return Array.from({ length: count }, (_, index) => {
    const nearness = index / (count - 1);
    // Mean ridge rows as shares of the height. With water at 0.62 they go from 0.49 to 0.605, so
    // the nearest range ends just above the shore.
    const [from, to] = water ? [water - 0.13, water - 0.015] : [0.56, 0.95];
    const size = water ? mix(0.16, 0.05, nearness) : mix(0.2, 0.3, nearness);
    return Float32Array.from({ length: width }, (_, x) => {
      // Seed and index move each range to another stretch of the same noise; noise itself has no
      // seed argument.
      const at = x / height + seed * 7.3 + index * 19.7;
      // Folds the noise at its middle: 0.5 becomes a crest of 1, while 0 and 1 both become 0. This
      // gives pointed ridges instead of round waves.
      const peaks = 1 - Math.abs(2 * noise(at * 1.3, index) - 1);
      const shape = peaks * 0.55 + noise(at * 3.1, index + 9) * 0.3 + noise(at * 9, index + 18) * 0.1;
      const grain = noise(at * 30, index + 27) * 0.03;
      // Rows count downwards, so a larger shape is subtracted to lift the ridge.
      return (mix(from, to, nearness) - (shape + grain - 0.3) * size) * height;
    });
  });
}

/** Draws the reflection in the water. Its ripples grow towards the lower edge. */
function reflect(picture, width, height, shore, depth) {
  // A view into the picture, not a copy. Reading while writing works because reads stay above the
  // shore and writes start at it.
  const pixel = (x, y) => picture.subarray((y * width + x) * 3, (y * width + x) * 3 + 3);
  for (let y = shore; y < height; y++) {
    const near = (y - shore) / (height - shore);
    const wave = noise((y * 0.35) / (0.3 + near), 0) - 0.5;
    // Mirrors the row at the shore and shifts it by up to 13 rows near the lower edge. With the
    // shore at 372, row 400 looks at about row 343. The clamp holds rows that would lie above the
    // picture.
    const from = clamp((2 * shore - y - 1 + wave * near * 26) / shore) * (shore - 1);
    for (let x = 0; x < width; x++) {
      const ripple = noise((x * 0.02) / (0.2 + near), (y * 0.5) / (0.25 + near)) - 0.5;
      // Stops at shore - 2 because the next line also reads the row after it, to blend two rows by
      // the fraction.
      const row = Math.max(0, Math.min(shore - 2, from + ripple * near * 60));
      const colour = blend(pixel(x, Math.floor(row)), pixel(x, Math.floor(row) + 1), row % 1);
      // The tint of the nearest hill grows from 16% at the shore to almost 46% at the lower edge.
      picture.set(blend(colour, depth, 0.16 + near * 0.3), (y * width + x) * 3);
    }
  }
}

function clouds(x, y, seed) {
  // Height is scaled far more than width, which stretches the clouds into flat bands.
  const at = y * 9 + seed;
  const shape = noise(x * 1.6, at) * 0.6 + noise(x * 4 + 5, at * 2.2) * 0.3 + noise(x * 9, at * 4) * 0.1;
  return clamp((shape - 0.42) * 2.4);
}

/**
 * About 12 pixels in 10,000 are stars. Swapping x and y draws a second number for the brightness.
 */
const star = (x, y, seed) => (random(x, y, seed) > 0.9988 ? random(y, x, seed) : 0);

/**
 * Turns '#0a1030' into shares of 255, about [0.04, 0.06, 0.19].
 */
const rgb = (hex) => [1, 3, 5].map((start) => Number.parseInt(hex.slice(start, start + 2), 16) / 255);
const mix = (from, to, share) => from + (to - from) * share;
const clamp = (value) => Math.max(0, Math.min(1, value));
/**
 * Eases from 0 to 1 with a flat start and end. Since smooth(a) + smooth(1 - a) is 1, two crossing
 * fades keep a constant sum.
 */
const smooth = (value) => value * value * (3 - 2 * value);

function blend(from, to, share) {
  return [mix(from[0], to[0], share), mix(from[1], to[1], share), mix(from[2], to[2], share)];
}

/** A pseudorandom number from 0 to 1, always the same one for the same arguments. */
function random(x, y, seed) {
  // Math.imul drops fractions, so arguments that differ only after the decimal point give the same
  // number.
  let mash = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(seed, 1274126177);
  mash = Math.imul(mash ^ (mash >>> 13), 1103515245);
  return ((mash ^ (mash >>> 16)) >>> 0) / 2 ** 32;
}

/** Smooth two-dimensional noise from 0 to 1. */
function noise(x, y) {
  const [left, top] = [Math.floor(x), Math.floor(y)];
  // Easing the position within the grid cell makes the slope zero at the grid points, which avoids
  // visible creases between cells.
  const [right, down] = [smooth(x - left), smooth(y - top)];
  const upper = mix(random(left, top, 1), random(left + 1, top, 1), right);
  const lower = mix(random(left, top + 1, 1), random(left + 1, top + 1, 1), right);
  return mix(upper, lower, down);
}

/** Dithering: very fine noise hides the steps in slow gradients. */
function toBytes(picture, width) {
  const bytes = new Uint8ClampedArray(picture.length);
  for (let index = 0; index < picture.length; index++) {
    const pixel = Math.floor(index / 3);
    // The array rounds and clamps what it stores. A value of 100.3 thus becomes 101 in about 30%
    // of the pixels and 100 in the others. All three channels of a pixel share one random number,
    // so the noise adds no colour specks.
    bytes[index] = picture[index] * 255 + random(pixel % width, Math.floor(pixel / width), 5) - 0.5;
  }
  return bytes;
}

// -------------------------------------------------------------------------------------------------------------- Sounds

/** The partials of an instrument: frequency relative to the fundamental, level, and duration in seconds. */
const BOWL = [
  [1, 1, 8],
  [1.004, 0.6, 8],
  [2.76, 0.4, 4.5],
  [2.772, 0.25, 4.5],
  [5.3, 0.12, 2],
  [8.6, 0.03, 0.9],
];
const KALIMBA = [
  [1, 1, 1.5],
  [2, 0.12, 0.8],
  [3, 0.05, 0.5],
  [5.4, 0.05, 0.12],
];
const PIANO = [
  [1, 1, 2.2],
  [2, 0.35, 1.5],
  [3, 0.12, 0.9],
  [4, 0.05, 0.6],
];
/**
 * The partials 1 and 1.003 beat against each other: note 52 has 165 Hz, so its sound swells about
 * once in two seconds.
 */
const BELL = [
  [0.5, 0.5, 9],
  [1, 1, 7],
  [1.003, 0.5, 7],
  [1.19, 0.35, 5],
  [1.5, 0.2, 4],
  [2, 0.4, 3],
  [2.74, 0.12, 2],
];
const CHIME = [
  [1, 1, 1.8],
  [2.76, 0.3, 0.9],
  [5.4, 0.1, 0.3],
];

// Pitches are MIDI note numbers: 60 is middle C.
function kalimba(tape) {
  const chords = [
    [50, 57, 62, 66],
    [47, 54, 62, 69],
    [43, 50, 59, 66],
    [45, 52, 59, 64],
  ];
  chordsInTurn(tape, chords, 12, 0.1);
  melody(tape, { tone: KALIMBA, scale: [62, 64, 66, 69, 71, 74, 76, 78, 81], gap: [0.7, 2.6], level: 0.3 });
  // Works on everything already on the tape, so it comes after the notes. Hiss that other pieces
  // add later stays without reverb.
  room(tape, 0.5);
}

function bowls(tape) {
  chordsInTurn(
    tape,
    [
      [48, 55, 60],
      [48, 55, 62],
    ],
    18,
    0.09,
  );
  melody(tape, { tone: BOWL, scale: [48, 55, 57, 60, 62, 64], gap: [4, 8], level: 0.3, attack: 0.05 });
  room(tape, 0.4);
}

function shore(tape) {
  chordsInTurn(
    tape,
    [
      [53, 60, 64, 69],
      [50, 57, 65, 69],
      [48, 55, 64, 67],
      [46, 53, 62, 69],
    ],
    15,
    0.07,
  );
  room(tape, 0.5);
  // Two series of waves with periods of 11 and 17 seconds start together only every 187 seconds,
  // which is longer than this piece.
  for (const [every, level] of [
    [11, 0.5],
    [17, 0.35],
  ]) {
    // A wave rises fast and fades slowly.
    const swell = (at) => {
      const phase = (at / every) % 1;
      return phase < 0.35 ? smooth(phase / 0.35) : smooth(1 - (phase - 0.35) / 0.65) ** 2;
    };
    // Level and cutoff rise together, so a wave gets brighter as it gets louder, from 250 to 1750
    // Hz. Between waves 12% of the level remains.
    hiss(tape, { level: (at) => level * (0.12 + swell(at)), cutoff: (at) => 250 + 1500 * swell(at) });
  }
}

function rain(tape) {
  chordsInTurn(
    tape,
    [
      [45, 52, 60, 64],
      [41, 48, 57, 64],
      [48, 55, 59, 64],
      [43, 50, 59, 62],
    ],
    14,
    0.06,
  );
  melody(tape, {
    tone: PIANO,
    scale: [57, 60, 62, 64, 67, 69, 72, 76],
    gap: [1.4, 4],
    level: 0.26,
    attack: 0.012,
  });
  room(tape, 0.5);
  hiss(tape, { level: (at) => 0.16 + 0.05 * Math.sin(at / 7), cutoff: () => 3800 });
  hiss(tape, { level: () => 0.3, cutoff: () => 400 });
}

function temple(tape) {
  chordsInTurn(
    tape,
    [
      [52, 59, 64],
      [50, 57, 64],
    ],
    20,
    0.06,
  );
  // The repeated 52 gives the lowest note two places, so the melody stays on it more often.
  melody(tape, { tone: BELL, scale: [52, 52, 55, 59], gap: [9, 14], level: 0.3, attack: 0.02 });
  melody(tape, { tone: CHIME, scale: [76, 79, 81, 83, 86, 88], gap: [0.3, 6], level: 0.035 });
  room(tape, 0.6);
  // Stays between 0 and 1. The two sines have periods of about 19 and 8 seconds, which keeps the
  // gusts irregular.
  const gust = (at) => 0.5 + 0.3 * Math.sin(at / 3.1) + 0.2 * Math.sin(at / 1.3 + 1);
  hiss(tape, { level: (at) => 0.3 * gust(at), cutoff: (at) => 200 + 500 * gust(at) });
}

function drone(tape) {
  chordsInTurn(
    tape,
    [
      [45, 50, 57, 62],
      [45, 52, 57, 64],
      [43, 50, 59, 62],
    ],
    24,
    0.14,
  );
  melody(tape, { tone: BOWL, scale: [50, 57, 62, 64, 69], gap: [11, 19], level: 0.09, attack: 0.6 });
  room(tape, 0.6);
  hiss(tape, { level: (at) => 0.12 + 0.05 * Math.sin(at / 9), cutoff: () => 260 });
}

const hertz = (pitch) => 440 * 2 ** ((pitch - 69) / 12);

/** Soft chords, each fading into the next. */
function chordsInTurn(tape, chords, seconds, level) {
  // A chord lasts 40% longer than its turn: with 12 seconds it sounds for 16.8, and its last 4.8
  // seconds lie under the start of the next one.
  const overlap = seconds * 0.4;
  const length = Math.round((seconds + overlap) * SAMPLE_RATE);
  for (let turn = 0; turn * seconds < tape.seconds; turn++) {
    const start = Math.round(turn * seconds * SAMPLE_RATE);
    for (const pitch of chords[turn % chords.length]) {
      // Three slightly detuned voices per note, placed from left to right, beat slowly and widen
      // the sound.
      for (const [detune, left] of [
        [0.9985, 0.8],
        [1, 0.5],
        [1.0017, 0.2],
      ]) {
        const step = (TAU * hertz(pitch) * detune) / SAMPLE_RATE;
        const phase = tape.dice() * TAU;
        const breath = 0.3 + tape.dice() * 0.5;
        for (let index = 0; index < length && start + index < tape.left.length; index++) {
          const at = index / SAMPLE_RATE;
          const edge = smooth(clamp(Math.min(at, length / SAMPLE_RATE - at) / overlap));
          const swell = level * edge * (0.75 + 0.25 * Math.sin(at * breath + phase));
          const angle = step * index + phase;
          // The second and third partials make the tone warmer.
          const wave = swell * (Math.sin(angle) + 0.3 * Math.sin(2 * angle) + 0.1 * Math.sin(3 * angle));
          tape.left[start + index] += wave * left;
          tape.right[start + index] += wave * (1 - left);
        }
      }
    }
  }
}

/** Random single notes of a scale with pauses between them. */
function melody(tape, { tone, scale, gap, level, attack = 0.006 }) {
  let place = Math.floor(scale.length / 2);
  for (let at = 0.5 + tape.dice(); at < tape.seconds - 2; at += mix(gap[0], gap[1], tape.dice())) {
    // Moves at most two places up or down the scale and stops at its ends, so the melody has no
    // wide leaps.
    place = Math.max(0, Math.min(scale.length - 1, place + Math.round((tape.dice() - 0.5) * 5)));
    const [loudness, left] = [level * (0.6 + 0.4 * tape.dice()), 0.25 + tape.dice() * 0.5];
    for (const [ratio, share, lasts] of tone) {
      const step = (TAU * hertz(scale[place]) * ratio) / SAMPLE_RATE;
      const start = Math.round(at * SAMPLE_RATE);
      // After six times its decay time a partial has fallen to 0.25%, so it can be cut there
      // without a click.
      const end = Math.min(tape.left.length, start + Math.round(lasts * 6 * SAMPLE_RATE));
      for (let index = start; index < end; index++) {
        const since = (index - start) / SAMPLE_RATE;
        const wave =
          loudness *
          share *
          clamp(since / attack) *
          Math.exp(-since / lasts) *
          Math.sin(step * (index - start));
        tape.left[index] += wave * left;
        tape.right[index] += wave * (1 - left);
      }
    }
  }
}

/** Wind, rain and waves: noise through a low-pass filter. */
function hiss(tape, { level, cutoff }) {
  // Each side draws its own noise, which makes the hiss wide instead of placing it in the middle.
  for (const side of [tape.left, tape.right]) {
    let [first, second] = [0, 0];
    for (let index = 0; index < side.length; index++) {
      const at = index / SAMPLE_RATE;
      // The share by which the filter follows its input in one sample: about 0.055 for a cutoff of
      // 400 Hz. Running two such filters in a row removes high frequencies more steeply.
      const share = 1 - Math.exp((-TAU * cutoff(at)) / SAMPLE_RATE);
      first += share * (tape.dice() * 2 - 1 - first);
      second += share * (first - second);
      side[index] += second * level(at);
    }
  }
}

/** Reverb: eight delay lines of different lengths that feed each other and lose their high frequencies. */
function room({ left, right }, wet) {
  const echoes = [1433, 1801, 2143, 2521, 2927, 3343, 3769, 4211].map((length) => new Float32Array(length));
  const damped = new Float32Array(echoes.length);
  for (let index = 0; index < left.length; index++) {
    // The slot still holds what was written one full delay ago, 32 to 95 milliseconds, and is
    // overwritten below.
    const heard = echoes.map((echo) => echo[index % echo.length]);
    // The divisor is half the number of lines. Only then does subtracting the shared part keep the
    // energy, so that 0.93 and the damping make the echoes die away; another number of lines needs
    // another divisor.
    const shared = heard.reduce((sum, value) => sum + value, 0) / 4;
    for (const [line, echo] of echoes.entries()) {
      damped[line] += 0.55 * (heard[line] - shared - damped[line]);
      echo[index % echo.length] = (line % 2 ? left : right)[index] * 0.4 + damped[line] * 0.93;
    }
    // Added only after the dry sample has gone into the delay lines; otherwise the echoes would
    // feed themselves once more.
    left[index] += wet * (heard[0] + heard[2] + heard[4] + heard[6]);
    right[index] += wet * (heard[1] + heard[3] + heard[5] + heard[7]);
  }
}

/** Writes a piece to a temporary file, and passes it to `use` with an ffmpeg filter that gives all pieces one loudness. */
async function withSound({ seconds, sound }, seed, use) {
  let turn = 0;
  const length = seconds * SAMPLE_RATE;
  // Repeats the same sequence for the same seed. All parts of a piece draw from it in turn, so an
  // added or removed draw changes everything random after it.
  const dice = () => random(++turn, turn >> 8, seed);
  const tape = { seconds, dice, left: new Float32Array(length), right: new Float32Array(length) };
  sound(tape);
  const fade = Math.min(5, seconds / 6) * SAMPLE_RATE;
  const samples = new Float32Array(length * 2);
  for (let index = 0; index < length; index++) {
    // Fades in over half the time of the fade-out: 2.5 and 5 seconds for pieces of 30 seconds or
    // more.
    const edge = smooth(clamp(Math.min(index / (fade / 2), (length - 1 - index) / fade)));
    samples[index * 2] = tape.left[index] * edge;
    samples[index * 2 + 1] = tape.right[index] * edge;
  }
  const raw = join(tmpdir(), `sound-${process.pid}.f32`);
  const file = join(tmpdir(), `sound-${process.pid}.wav`);
  writeFileSync(raw, samples);
  // Floating-point samples survive above full scale, so loud passages are not clipped before the
  // gain is applied.
  await ffmpeg(['-f', 'f32le', '-ar', String(SAMPLE_RATE), '-ac', '2', '-i', raw, '-c:a', 'pcm_f32le', file]);
  // The filter reports its measurement in the log, which needs the level 'info'.
  const report = await ffmpeg(['-i', file, '-af', 'ebur128', '-f', 'null', '-'], [], 'info');
  // Requiring 'Threshold' after the value picks the final summary and skips the running values.
  const loudness = Number(report.match(/I:\s+(-?[\d.]+) LUFS\s+Threshold/)[1]);
  // Brings each piece to -20 LUFS: one measured at -26.5 gets 6.5 dB. The files are removed only
  // after use has finished reading them.
  await use(file, `volume=${-20 - loudness}dB`);
  rmSync(raw);
  rmSync(file);
}

// --------------------------------------------------------------------------------------------------------------- Files

function rawFrames(width, height) {
  // Raw frames have no header, so these options must stand before the -i they describe.
  return ['-f', 'rawvideo', '-pix_fmt', 'rgb24', '-s', `${width}x${height}`];
}

/** Runs ffmpeg with the frames as its input, and returns its log. */
async function ffmpeg(options, frames = [], level = 'error') {
  const child = spawn('ffmpeg', ['-hide_banner', '-nostats', '-v', level, '-y', ...options]);
  let report = '';
  child.stderr.on('data', (text) => {
    report += text;
  });
  // Listens before the first write, so that an early exit of ffmpeg is not missed.
  const ended = once(child, 'close');
  for (const frame of frames) {
    if (!child.stdin.write(frame)) await once(child.stdin, 'drain');
  }
  child.stdin.end();
  const [code] = await ended;
  if (code !== 0) throw new Error(`ffmpeg: ${report}`);
  return report;
}

// ---------------------------------------------------------------------------------------------------------------- Main

const wanted = process.argv.slice(2);
const make = (name) => wanted.length === 0 || wanted.some((start) => name.startsWith(start));
const here = (name) => join(import.meta.dirname, name);

for (const [index, scene] of COVERS.entries()) await picture(`cover-${index + 1}.jpg`, 600, 600, scene);
for (const [index, track] of TRACKS.entries()) {
  const name = `track-${index + 1}.m4a`;
  if (!make(name)) continue;
  await withSound(track, index + 1, (sound, gain) =>
    ffmpeg(['-i', sound, '-af', gain, '-c:a', 'aac', '-b:a', '56k', '-movflags', '+faststart', here(name)]),
  );
}
// Comes last because the messages are cut from the finished tracks. Asking for voice-1 alone needs
// track-1.m4a to be in the folder already.
for (const [index, { seconds, of, from }] of RECORDINGS.entries()) {
  const name = `voice-${index + 1}.m4a`;
  if (!make(name)) continue;
  const piece = ['-ss', String(from), '-t', String(seconds), '-i', here(of)];
  await ffmpeg([...piece, '-ac', '1', '-c:a', 'aac', '-b:a', '24k', '-movflags', '+faststart', here(name)]);
}
