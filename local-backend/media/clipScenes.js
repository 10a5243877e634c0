// The scenes of the sample clips, drawn on the canvas of a browser. Each function prepares the parts that do not change,
// and returns a function that draws the frame at `t` seconds.

const W = 768;
/**
 * The frame is 768 by 432 pixels, a ratio of 16 to 9. Many positions are shares of W and H, but
 * others are plain pixels, such as the leaves in pond, so a new size would not scale every scene.
 */
const H = 432;
const TAU = 2 * Math.PI;

// ------------------------------------------------------------------------------------------------------------- Tools

const mix = (from, to, share) => from + (to - from) * share;
const clamp = (value) => Math.max(0, Math.min(1, value));
/**
 * Eases a share from 0 to 1, with no slope at either end. For example, 0.25 becomes about 0.16 and
 * 0.5 stays 0.5. The input must already be within 0 to 1, which is why callers clamp first.
 */
const smooth = (value) => value * value * (3 - 2 * value);

/** Returns a generator of pseudorandom numbers from 0 to 1, always the same ones for the same seed. */
function dice(seed) {
  let state = seed * 7919;
  return () => {
    // The bitwise operation wraps the sum to a 32-bit integer, so the state stays exact however
    // many numbers are drawn.
    state = (state + 0x6d2b79f5) | 0;
    let mash = Math.imul(state ^ (state >>> 15), 1 | state);
    mash = (mash + Math.imul(mash ^ (mash >>> 7), 61 | mash)) ^ mash;
    // The unsigned shift removes the sign, and the division gives a number that is at least 0 and
    // below 1. Thus Math.floor(roll() * 4) is a valid index for a list of four.
    return ((mash ^ (mash >>> 14)) >>> 0) / 2 ** 32;
  };
}

/** Smooth one-dimensional noise from 0 to 1. */
function noise(x, seed = 0) {
  // Each whole number has its own fixed value, and places between two of them are blended.
  // noise(2.5) is the mean of the values at 2 and 3. No state is kept, so frames can be drawn in
  // any order.
  const left = Math.floor(x);
  const at = (place) => {
    // Taking the fractional part of a large sine scatters neighbouring places. Subtracting the
    // floor also keeps the result from 0 to 1 when the sine is negative.
    const value = Math.sin(place * 127.1 + seed * 311.7) * 43758.5453;
    return value - Math.floor(value);
  };
  return mix(at(left), at(left + 1), smooth(x - left));
}

/**
 * Makes a list of `count` objects from a new generator. The calls of `roll` inside `make` run in
 * the order they are written, so adding or moving one changes the values drawn after it, and with
 * them the picture.
 */
const many = (count, seed, make) => {
  const roll = dice(seed);
  return Array.from({ length: count }, (_, index) => make(roll, index));
};

/** Adds stops to a gradient: "colour" or ["colour", position]. Without positions, they are distributed evenly. */
function withStops(gradient, stops) {
  for (const [index, stop] of stops.entries()) {
    // Four plain colours land at 0, 1/3, 2/3 and 1. A list that starts with a plain colour needs
    // at least two stops, as 0 / 0 is not a position. A plain colour beside positioned ones still
    // gets its place from its index.
    const [colour, place] = Array.isArray(stop) ? stop : [stop, index / (stops.length - 1)];
    gradient.addColorStop(place, colour);
  }
  return gradient;
}
/**
 * Beyond `from` and `to`, the canvas continues the first and the last colour, so a shape may be
 * larger than its gradient.
 */
const down = (ctx, from, to, ...stops) => withStops(ctx.createLinearGradient(0, from, 0, to), stops);
const round = (ctx, x, y, radius, ...stops) =>
  withStops(ctx.createRadialGradient(x, y, 0, x, y, radius), stops);

/**
 * The style may be partly transparent. Scenes use that to lay a veil of mist or water over what is
 * already drawn.
 */
function fill(ctx, style) {
  ctx.fillStyle = style;
  ctx.fillRect(0, 0, W, H);
}

function disc(ctx, x, y, radius, style) {
  ctx.fillStyle = style;
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, TAU);
  ctx.fill();
}

/** Draws light around a point. `colour` is "red, green, blue". */
function glow(ctx, x, y, radius, colour, strength) {
  // The light falls off quickly and ends at 0, so the disc has no visible edge. A strength of 0.5
  // gives 0.5 in the centre, 0.21 at a quarter of the radius, 0.06 at 0.6 and 0 at the rim.
  const light = (share) => `rgba(${colour}, ${strength * share})`;
  disc(
    ctx,
    x,
    y,
    radius,
    round(ctx, x, y, radius, light(1), [light(0.42), 0.25], [light(0.12), 0.6], light(0)),
  );
}

/** Draws a long, thin cloud. */
function streak(ctx, x, y, width, colour, strength) {
  ctx.save();
  // The move comes before the scaling, so that `y` itself is not flattened. A width of 100 reaches
  // 100 pixels to either side, but 9 up and down.
  ctx.translate(x, y);
  ctx.scale(1, 0.09);
  glow(ctx, 0, 0, width, colour, strength);
  ctx.restore();
}

/** Draws an image once, for use in every frame. */
function still(draw, { blur = 0, width = W, height = H } = {}) {
  // `draw` runs a single time, so a scene can place hundreds of shapes here and pay for one
  // drawImage in each frame. What moves has to be drawn by the frame function instead.
  const sheet = new OffscreenCanvas(width, height);
  const ctx = sheet.getContext('2d');
  draw(ctx);
  if (!blur) return sheet;
  const soft = new OffscreenCanvas(width, height);
  const softly = soft.getContext('2d');
  // The sharp picture stays below the blurred one. Blurring mixes the border with the transparent
  // outside, so the blurred copy alone would let the background through at the edges.
  softly.drawImage(sheet, 0, 0);
  softly.filter = `blur(${blur}px)`;
  softly.drawImage(sheet, 0, 0);
  return soft;
}

/** Fills the area below a line. */
function land(ctx, heightAt, style, step = 4) {
  ctx.fillStyle = style;
  ctx.beginPath();
  ctx.moveTo(0, H);
  // The step should divide W, as 3, 4 and 6 do. Otherwise the last point falls short of the right
  // edge, and the outline runs from there straight to the bottom corner.
  for (let x = 0; x <= W; x += step) ctx.lineTo(x, heightAt(x));
  ctx.lineTo(W, H);
  ctx.fill();
}

/**
 * Returns the height of a ridge for each x, built from three sizes of noise. The shares add up to
 * 0.98, so the line stays between `base` and nearly `size` above it. For base 302 and size 90, the
 * highest possible peak is at about 214.
 */
const hills =
  (base, size, seed, wide = 190) =>
  (x) =>
    base -
    size *
      (noise(x / wide, seed) * 0.75 +
        noise(x / (wide / 3.1), seed + 5) * 0.2 +
        noise(x / 14, seed + 9) * 0.03);

/** The position of a falling object at `t` seconds. It drifts sideways, and starts again at the top. */
const falling = ({ x, y, speed, sway, phase }, t, margin = 20) => [
  ((((x + Math.sin(t * 0.7 + phase) * sway + t * sway * 0.25) % (W + 2 * margin)) + W + 2 * margin) %
    (W + 2 * margin)) -
    margin,
  ((y + t * speed) % (H + 2 * margin)) - margin,
];

// ------------------------------------------------------------------------------------------------------------ Scenes

function rain() {
  // The background outside the window: a gradient with 34 coloured lights, blurred as a whole.
  const garden = still(
    (ctx) => {
      fill(ctx, down(ctx, 0, H, '#20363c', '#35565a', '#2b4a46', '#16272a'));
      for (const { x, y, r, colour } of many(34, 3, (roll) => ({
        x: roll() * W,
        y: H * (0.2 + roll() * 0.6),
        r: 12 + roll() * 34,
        colour: ['255, 196, 120', '255, 170, 96', '150, 214, 200', '236, 232, 200'][Math.floor(roll() * 4)],
      }))) {
        disc(ctx, x, y, r, `rgba(${colour}, 0.3)`);
      }
    },
    { blur: 7 },
  );
  // Draws one drop of water. It is slightly taller than wide, dark above and light below, with a
  // small highlight at the upper left.
  const bead = (ctx, x, y, r) => {
    ctx.save();
    ctx.translate(x, y);
    ctx.scale(1, 1.2);
    disc(
      ctx,
      0,
      0,
      r,
      down(ctx, -r, r, 'rgba(8, 22, 26, 0.55)', 'rgba(120, 160, 160, 0.25)', 'rgba(235, 248, 240, 0.75)'),
    );
    disc(ctx, -r * 0.3, -r * 0.35, r * 0.2, 'rgba(255, 255, 255, 0.7)');
    ctx.restore();
  };
  // The drops that stay in place. The fourth power makes large ones rare: a roll of 0.5 gives a
  // radius of 1.1, while the limit is 5.8.
  const glass = still((ctx) => {
    for (const { x, y, r } of many(430, 5, (roll) => ({
      x: roll() * W,
      y: roll() * H,
      r: 0.8 + roll() ** 4 * 5,
    }))) {
      bead(ctx, x, y, r);
    }
  });
  const runners = many(15, 8, (roll) => ({
    x: roll() * W,
    start: roll() * (H + 240),
    speed: 16 + roll() * 34,
    r: 3.4 + roll() * 3.2,
    seed: roll() * 90,
  }));
  return (ctx, t) => {
    // The image is 12 pixels wider and 8 taller than the frame. It sways between -10 and -2, so
    // its right edge stays at 770 or more and no border shows.
    ctx.drawImage(garden, Math.sin(t / 9) * 4 - 6, -4, W + 12, H + 8);
    ctx.drawImage(glass, 0, 0);
    for (const { x, start, speed, r, seed } of runners) {
      // Each drop stops for a while before it runs on.
      const way = start + speed * (t + 2.2 * noise(t * 0.8, seed));
      // A run goes from -60 to 612. At its end, even the top of the trail, 150 pixels higher, is
      // at 462 and below the frame, so the jump back to the top is not seen.
      const y = (way % (H + 240)) - 60;
      // The bend depends on the height and not on the time. The trail therefore lies on the very
      // path that the drop has taken, up to 8 pixels to either side of `x`.
      const bend = (at) => x + (noise(at / 46, seed) - 0.5) * 16;
      ctx.lineWidth = r * 1.1;
      ctx.lineCap = 'round';
      ctx.strokeStyle = down(ctx, y - 150, y, 'rgba(190, 220, 214, 0)', 'rgba(200, 228, 220, 0.22)');
      ctx.beginPath();
      ctx.moveTo(bend(y - 150), y - 150);
      for (let at = y - 140; at <= y; at += 10) ctx.lineTo(bend(at), at);
      ctx.stroke();
      bead(ctx, bend(y), y, r);
    }
  };
}

function candle() {
  const room = still((ctx) => {
    // The stops at 0.7 and 0.71 are so close that they form a hard line, the edge of the table.
    // The second colour has no position and lands at 0.25, as it is the second of five.
    fill(ctx, down(ctx, 0, H, '#160d0b', '#2a1710', ['#2a1710', 0.7], ['#3a2014', 0.71], '#170c08'));
  });
  const dust = many(26, 2, (roll) => ({
    x: roll() * W,
    y: roll() * H,
    speed: -3 - roll() * 5,
    sway: 14,
    phase: roll() * 9,
  }));
  // Draws a flame that stands on `x`, `y`, with a smaller, brighter one inside it. Slow noise
  // leans it and faster noise changes its height: a size of 66 gives 63 to 73 pixels. The lean
  // applies to the tip, so the foot stays on the wick.
  const flame = (ctx, x, y, size, t, seed) => {
    const lean = (noise(t * 1.7, seed) - 0.5) * size * 0.26;
    const tall = size * (0.95 + noise(t * 3.1, seed + 4) * 0.16);
    for (const [share, colour] of [
      [
        1,
        down(
          ctx,
          y - tall,
          y,
          'rgba(255, 150, 50, 0.15)',
          'rgba(255, 176, 74, 0.95)',
          'rgba(255, 150, 60, 0.6)',
        ),
      ],
      [0.66, down(ctx, y - tall * 0.7, y, '#fff2c4', '#ffe29a', 'rgba(120, 150, 255, 0.5)')],
    ]) {
      const [w, h] = [size * 0.2 * share, tall * share];
      ctx.fillStyle = colour;
      ctx.beginPath();
      // The outline runs from the tip down the right side to the foot, and back up the left side.
      // Both halves share the lean, so the flame bends without getting thicker.
      ctx.moveTo(x + lean * share, y - h);
      ctx.bezierCurveTo(x + w * 0.5 + lean * 0.5, y - h * 0.55, x + w * 1.5, y - h * 0.2, x, y);
      ctx.bezierCurveTo(
        x - w * 1.5,
        y - h * 0.2,
        x - w * 0.5 + lean * 0.5,
        y - h * 0.55,
        x + lean * share,
        y - h,
      );
      ctx.fill();
    }
  };
  // Draws a candle from `top` down to a foot at 0.82 of the height, which is the same for the
  // three candles. The molten top and the wick come last, as they lie over the body.
  const wax = (ctx, x, top, width) => {
    const foot = H * 0.82;
    ctx.fillStyle = down(ctx, top, foot, '#ffe2ae', ['#e9a866', 0.2], '#6b3a22');
    ctx.beginPath();
    ctx.roundRect(x - width / 2, top, width, foot - top, [width * 0.18, width * 0.18, 4, 4]);
    ctx.fill();
    ctx.fillStyle = '#ffd894';
    ctx.beginPath();
    ctx.ellipse(x, top + 3, width * 0.44, width * 0.09, 0, 0, TAU);
    ctx.fill();
    ctx.fillStyle = '#3a2014';
    ctx.fillRect(x - 1.2, top - 9, 2.4, 12);
  };
  const candles = [
    { x: W * 0.5, top: H * 0.5, width: 62, flame: 66, seed: 1 },
    { x: W * 0.615, top: H * 0.64, width: 50, flame: 50, seed: 11 },
    { x: W * 0.4, top: H * 0.69, width: 44, flame: 44, seed: 21 },
  ];
  return (ctx, t) => {
    ctx.drawImage(room, 0, 0);
    // The light of the room flickers gently, between 0.5 and 0.57, apart from the flicker of the
    // single flames.
    const light = 0.5 + 0.07 * noise(t * 2.3, 7);
    glow(ctx, W * 0.5, H * 0.48, 430, '255, 150, 70', light);
    for (const { x, top, width, flame: size, seed } of candles) {
      ctx.save();
      // Moving by 1.64 H and then flipping turns y into 1.64 H - y. That mirrors the candle at
      // 0.82 H, exactly at its foot, so the faint reflection joins it there. The real candle is
      // drawn after it, at full strength.
      ctx.translate(0, H * 1.64);
      ctx.scale(1, -1);
      ctx.globalAlpha = 0.16;
      wax(ctx, x, top, width);
      ctx.restore();
      wax(ctx, x, top, width);
      glow(ctx, x, top - size * 0.4, size * 2.6, '255, 190, 110', 0.5 + 0.1 * noise(t * 3, seed));
      flame(ctx, x, top - 4, size, t, seed);
    }
    for (const mote of dust) {
      // The dust rises, so its speed is negative, and `falling` does not bring a negative y back
      // into the frame. Adding 4000 keeps the sum positive: at 8 pixels per second, it lasts for
      // 500 seconds.
      const [x, y] = falling({ ...mote, y: mote.y + 4000 }, t);
      glow(ctx, x, y, 4, '255, 205, 150', 0.35);
    }
  };
}

function snow() {
  // Draws a fir tree of five tiers from the top down, so that lower tiers overlap the ones above.
  // With a height of 100, the tiers start 17 apart and are 32 high, and the last one ends exactly
  // at `foot`.
  const pine = (ctx, x, foot, tall, colour, white) => {
    for (let tier = 0; tier < 5; tier++) {
      const top = foot - tall * (1 - tier * 0.17);
      const [w, h] = [tall * (0.09 + tier * 0.045), tall * 0.32];
      ctx.fillStyle = colour;
      ctx.beginPath();
      ctx.moveTo(x, top);
      ctx.quadraticCurveTo(x + w * 0.5, top + h * 0.7, x + w, top + h);
      ctx.quadraticCurveTo(x, top + h * 0.84, x - w, top + h);
      ctx.quadraticCurveTo(x - w * 0.5, top + h * 0.7, x, top);
      ctx.fill();
      // The snow covers a narrow strip on the left edge of each tier.
      ctx.fillStyle = white;
      ctx.beginPath();
      ctx.moveTo(x, top);
      ctx.quadraticCurveTo(x - w * 0.5, top + h * 0.7, x - w, top + h);
      ctx.quadraticCurveTo(x - w * 0.4, top + h * 0.72, x, top);
      ctx.fill();
    }
  };
  const wood = still((ctx) => {
    fill(ctx, down(ctx, 0, H, '#1a2746', '#3c5479', '#8fa3bd', ['#c9d3e0', 0.8], '#e4ebf3'));
    glow(ctx, W * 0.74, H * 0.2, 170, '230, 238, 255', 0.5);
    disc(ctx, W * 0.74, H * 0.2, 21, '#f4f7ff');
    land(ctx, hills(H * 0.7, 90, 4), '#7f95b2');
    // The three rows go from far to near, with fewer, taller and darker trees each time. In every
    // row the ground is painted after the trees, since they stand 6 pixels below its line and it
    // has to cover their feet.
    for (const [row, colour, white] of [
      [0, '#5d7594', 'rgba(214, 226, 240, 0.5)'],
      [1, '#3b5272', 'rgba(220, 232, 244, 0.6)'],
      [2, '#20344f', 'rgba(232, 240, 250, 0.75)'],
    ]) {
      const ground = hills(H * (0.74 + row * 0.09), 26, 20 + row, 260);
      const trees = many([26, 15, 8][row], 31 + row, (roll) => [roll() * W, (roll() - 0.2) * 34]);
      for (const [x, more] of trees) {
        // The nearest row leaves a gap from about 230 to 599, as its tall trees would stand in
        // front of the hut in the middle.
        if (row === 2 && x > W * 0.3 && x < W * 0.78) continue;
        pine(ctx, x, ground(x) + 6, 62 + row * 50 + more, colour, white);
      }
      land(ctx, ground, down(ctx, H * 0.6, H, '#dbe4ef', ['#a9bad0', 0.5], '#eef3f9'));
    }
    // The hut is drawn last on this sheet: first its warm light, then the wall, two windows and
    // the snow on the roof. Its parts are placed relative to this point.
    const [x, y] = [W * 0.5, H * 0.845];
    glow(ctx, x + 8, y + 4, 110, '255, 190, 110', 0.5);
    ctx.fillStyle = '#3a2c2c';
    ctx.fillRect(x - 34, y - 26, 72, 36);
    ctx.fillStyle = '#ffd48a';
    ctx.fillRect(x - 20, y - 15, 15, 14);
    ctx.fillRect(x + 9, y - 15, 15, 14);
    ctx.fillStyle = '#f3f7fc';
    ctx.beginPath();
    ctx.moveTo(x - 46, y - 22);
    ctx.quadraticCurveTo(x - 16, y - 62, x + 2, y - 60);
    ctx.quadraticCurveTo(x + 22, y - 60, x + 50, y - 22);
    ctx.fill();
  });
  // One number sets the speed, the sway and the size, so that near flakes are also fast and large.
  // At 0.5 a flake falls 31 pixels per second and has a radius of 1.2. The largest radius is 4,
  // well within the margin of `falling`.
  const flakes = many(230, 6, (roll) => {
    const near = roll();
    return {
      x: roll() * W,
      y: roll() * H,
      speed: 14 + near * 34,
      sway: 6 + near * 16,
      phase: roll() * 9,
      r: 0.8 + near ** 3 * 3.2,
    };
  });
  return (ctx, t) => {
    ctx.drawImage(wood, 0, 0);
    for (let puff = 0; puff < 6; puff++) {
      // Six puffs of smoke share one cycle of 6.25 seconds, a sixth apart, so a new one leaves the
      // chimney about once a second. While it ages, a puff rises, drifts to the right, grows and
      // fades.
      const age = ((t * 0.16 + puff / 6) % 1) + 0.02;
      glow(
        ctx,
        W * 0.5 + 22 + age * 34 + Math.sin(t + puff) * 4,
        H * 0.71 - age * 84,
        8 + age * 26,
        '235, 240, 250',
        0.3 * (1 - age),
      );
    }
    for (const flake of flakes) disc(ctx, ...falling(flake, t), flake.r, 'rgba(255, 255, 255, 0.8)');
  };
}

function sea() {
  // The sky is painted to half the height, slightly below the horizon at 0.47, so the waves
  // overlap it without a gap.
  const sky = still((ctx) => {
    fill(ctx, down(ctx, 0, H * 0.5, '#3f6c8f', '#8fb3bd', '#f5d3b0', '#ffb98f'));
    glow(ctx, W * 0.62, H * 0.41, 260, '255, 236, 200', 0.75);
    disc(ctx, W * 0.62, H * 0.41, 27, '#fff3d8');
    for (const { x, y, w } of many(16, 12, (roll) => ({
      x: roll() * W,
      y: H * (0.06 + roll() * 0.3),
      w: 60 + roll() * 150,
    }))) {
      streak(ctx, x, y, w * 1.3, '255, 240, 226', 0.45);
    }
  });
  // The sum of two rolls favours the middle, so the glints gather below the sun and get sparse to
  // the sides.
  const glints = many(110, 9, (roll) => ({
    off: (roll() + roll() - 1) * 1.1,
    depth: roll() ** 1.6,
    phase: roll() * 40,
  }));
  return (ctx, t) => {
    ctx.drawImage(sky, 0, 0);
    const horizon = H * 0.47;
    for (let row = 0; row < 11; row++) {
      const near = row / 10;
      // The power moves the rows closer together near the horizon. Row 5 of 0 to 10 is at about
      // 266, just 63 pixels below the horizon, while row 10 is at 409.
      const base = horizon + near ** 1.7 * (H - horizon) * 0.9;
      const size = 0.6 + near * 13;
      // Two waves run in opposite directions, so the surface changes its shape instead of sliding
      // along. Their shares of 0.6 and 0.4 add up to 1, so the line stays within `size` of `base`.
      const wave = (x) =>
        base +
        Math.sin(x / (40 + near * 110) + t * (0.5 + near * 0.25) + row * 1.9) * size * 0.6 +
        Math.sin(x / (17 + near * 53) - t * 0.42 + row * 4.1) * size * 0.4;
      // Gives one colour channel for this row, from the pale horizon to the dark foreground. For
      // red in the body, that is from 214 to 22. Rows are painted from far to near, and each
      // covers the lower part of the one before.
      const hue = (from, to) => Math.round(mix(from, to, near ** 0.7));
      const body = `rgb(${hue(214, 22)}, ${hue(172, 82)}, ${hue(156, 104)})`;
      land(
        ctx,
        wave,
        down(
          ctx,
          base - size,
          base + 60 * near + 8,
          `rgb(${hue(240, 70)}, ${hue(196, 142)}, ${hue(170, 154)})`,
          body,
        ),
        6,
      );
    }
    for (const { off, depth, phase } of glints) {
      const y = horizon + 3 + depth * (H - horizon) * 0.8;
      // A glint is dark while the noise is below 0.375 and fully bright above 0.875. The phase
      // starts each one at another place in the noise, so they do not flash together.
      const shine = clamp(noise(t * 1.3 + phase, 3) * 2 - 0.75);
      ctx.fillStyle = `rgba(255, 240, 206, ${0.75 * shine})`;
      ctx.beginPath();
      // The path of light is centred on the sun at 0.62 W. It widens from 24 pixels at the horizon
      // to 134 in front, times the offset of the glint.
      ctx.ellipse(
        W * 0.62 + off * (24 + depth * 110) + Math.sin(t * 0.6 + phase) * 5,
        y,
        5 + depth * 19,
        0.8 + depth * 1.7,
        0,
        0,
        TAU,
      );
      ctx.fill();
    }
  };
}

function lanterns() {
  const shore = H * 0.76;
  const night = still((ctx) => {
    fill(ctx, down(ctx, 0, shore, '#0e1230', '#272150', '#5a3560', '#a4566a'));
    for (const [x, y, r] of many(110, 4, (roll) => [roll() * W, roll() * H * 0.5, 0.4 + roll() * 0.8])) {
      disc(ctx, x, y, r, 'rgba(255, 245, 230, 0.6)');
    }
    land(ctx, hills(shore - 8, 90, 14, 230), '#3a2548');
    land(ctx, hills(shore + 2, 44, 18, 150), '#1e1530');
  });
  // Larger lanterns also rise faster and sway further. The power favours small, distant ones, as a
  // roll of 0.5 becomes 0.29. Sorting puts the distant ones first, so near lanterns are painted
  // over them.
  const lights = many(34, 15, (roll) => {
    const near = roll() ** 1.8;
    return {
      x: roll() * W,
      y: roll() * (H + 40),
      near,
      speed: 5 + near * 13,
      sway: 10 + near * 12,
      phase: roll() * 9,
      seed: roll() * 50,
    };
  }).sort((a, b) => a.near - b.near);
  // Draws what is above the water. It gets a canvas of its own so that the frame can copy rows
  // from it for the reflection.
  const world = (ctx, t) => {
    ctx.drawImage(night, 0, 0);
    for (const { x: home, y: start, near, speed, sway, phase, seed } of lights) {
      // The place falls with time and becomes negative, so the remainder is shifted into the
      // positive range. A lantern rises from the shore to 60 pixels above the frame, and then
      // starts again at the shore.
      const way = (((start - t * speed) % (shore + 60)) + shore + 60) % (shore + 60);
      const [x, y] = [home + Math.sin(t * 0.25 + phase) * sway, way - 60];
      // A lantern is invisible up to 14 pixels above the shore and fully visible from 64 pixels
      // on. This hides the moment when it starts again.
      ctx.globalAlpha = clamp((shore - 14 - y) / 50);
      const [w, h] = [4 + near * 15, 5.5 + near * 20];
      const shine = 0.8 + 0.2 * noise(t * 2.4, seed);
      glow(ctx, x, y, h * 3.4, '255, 160, 80', 0.42 * shine);
      ctx.fillStyle = down(ctx, y - h, y + h, '#f08a4a', '#ffb765', '#fff0b8');
      ctx.beginPath();
      ctx.moveTo(x - w * 0.62, y + h);
      ctx.bezierCurveTo(x - w * 1.25, y - h * 0.2, x - w, y - h, x, y - h);
      ctx.bezierCurveTo(x + w, y - h, x + w * 1.25, y - h * 0.2, x + w * 0.62, y + h);
      ctx.fill();
    }
    // The canvas is used again for the next frame. Without the reset, the night sky would be
    // painted with the transparency of the last lantern, and the old frame would show through.
    ctx.globalAlpha = 1;
  };
  const above = new OffscreenCanvas(W, H);
  return (ctx, t) => {
    world(above.getContext('2d'), t);
    ctx.drawImage(above, 0, 0);
    // Builds the reflection from strips two pixels high. Each step down moves the source 2.6 times
    // as far up, so about 104 pixels of water show 270 pixels of the scene, compressed and upside
    // down.
    for (let y = Math.ceil(shore); y < H; y += 2) {
      const near = (y - shore) / (H - shore);
      // The ripples grow from nothing at the shore to at most 9 pixels at the bottom. Two waves of
      // different length keep them from looking regular.
      const shift = Math.sin(y * 0.5 - t * 1.7) * near * 5 + Math.sin(y * 0.21 + t) * near * 4;
      ctx.drawImage(above, 0, Math.max(0, shore - (y - shore) * 2.6), W, 2, shift - 6, y, W + 12, 2);
    }
    ctx.fillStyle = down(ctx, shore, H, 'rgba(20, 16, 44, 0.25)', 'rgba(12, 12, 34, 0.6)');
    ctx.fillRect(0, shore, W, H - shore);
  };
}

function blossom() {
  // Draws five round petals. They share a gradient around the centre of the flower and not around
  // their own, so the dark colour is in the middle.
  const flower = (ctx, x, y, r, turn, tone) => {
    for (let petal = 0; petal < 5; petal++) {
      const angle = turn + (petal * TAU) / 5;
      const [px, py] = [x + Math.cos(angle) * r * 0.62, y + Math.sin(angle) * r * 0.62];
      disc(ctx, px, py, r * 0.56, round(ctx, x, y, r * 1.25, '#d9567e', tone, '#fff1f3'));
    }
    disc(ctx, x, y, r * 0.2, '#ffe1a0');
  };
  const tree = still((ctx) => {
    const roll = dice(77);
    const flowers = [];
    // Draws one piece of a branch and then calls itself for what grows from its end. The width
    // shrinks by 0.78, or by 0.6 for a side branch, and below 0.9 a flower ends it. From a width
    // of 19, the main line has 13 pieces. The shrinking width is what ends the recursion.
    const grow = (x, y, angle, length, width) => {
      if (width < 0.9) {
        flowers.push([x, y]);
        return;
      }
      const [toX, toY] = [x + Math.cos(angle) * length, y + Math.sin(angle) * length];
      ctx.lineWidth = width;
      ctx.lineCap = 'round';
      ctx.strokeStyle = '#4f3438';
      ctx.beginPath();
      ctx.moveTo(x, y);
      ctx.quadraticCurveTo(
        mix(x, toX, 0.5) + (roll() - 0.5) * 14,
        mix(y, toY, 0.5) + (roll() - 0.5) * 14,
        toX,
        toY,
      );
      ctx.stroke();
      // Flowers also sit along thin twigs, but not on branches of 4.5 or wider.
      if (width < 4.5 && roll() < 0.8) flowers.push([toX + (roll() - 0.5) * 12, toY + (roll() - 0.5) * 12]);
      grow(toX, toY, angle + (roll() - 0.5) * 0.5, length * 0.87, width * 0.78);
      // About 72 of 100 pieces also get a side branch, which turns away by 0.4 to 0.9 radians to
      // either side.
      if (roll() < 0.72)
        grow(toX, toY, angle + (roll() < 0.5 ? -1 : 1) * (0.4 + roll() * 0.5), length * 0.74, width * 0.6);
    };
    // Both branches start outside the right edge, so their cut ends are hidden. This one grows
    // left and slightly up, the next one left and down.
    grow(W + 20, H * 0.72, Math.PI * 1.08, 96, 19);
    grow(W + 10, H * 0.1, Math.PI * 0.9, 80, 11);
    // The flowers wait in a list until the branches are finished. If they were drawn during the
    // growth, later branches would cross over them.
    for (const [x, y] of flowers)
      flower(ctx, x, y, 6 + roll() * 6.5, roll() * TAU, roll() < 0.5 ? '#f7b6c6' : '#fbd0d8');
  });
  const air = still((ctx) => {
    fill(ctx, down(ctx, 0, H, '#cfe0e4', '#f2e6e0', '#f8dcd8', '#eec4c8'));
    glow(ctx, W * 0.26, H * 0.32, 300, '255, 252, 240', 0.9);
    disc(ctx, W * 0.26, H * 0.32, 34, '#fffdf4');
    land(ctx, hills(H * 0.9, 90, 6, 240), 'rgba(186, 160, 178, 0.4)');
    land(ctx, hills(H * 0.98, 70, 9, 200), 'rgba(150, 122, 150, 0.4)');
  });
  const petals = many(46, 19, (roll) => ({
    x: roll() * W,
    y: roll() * H,
    speed: 15 + roll() * 22,
    sway: 26 + roll() * 30,
    phase: roll() * 9,
    r: 3 + roll() * 3.4,
  }));
  return (ctx, t) => {
    ctx.drawImage(air, 0, 0);
    ctx.save();
    // The tree turns around the middle of the right edge, where it enters the frame. The angle of
    // 0.006 moves the left side by nearly 5 pixels, while the right edge hardly moves. The offsets
    // in drawImage undo the translation.
    ctx.translate(W, H * 0.5);
    ctx.rotate(Math.sin(t * 0.5) * 0.006);
    ctx.drawImage(tree, -W, -H * 0.5);
    ctx.restore();
    for (const petal of petals) {
      ctx.save();
      // `falling` lets a petal drift to the right by a quarter of its sway, at 6.5 to 14 pixels
      // per second. Subtracting 22 turns this into a wind to the left, at 8 to 15.5 pixels per
      // second.
      ctx.translate(...falling({ ...petal, x: petal.x + 4000 - t * 22 }, t));
      ctx.rotate(t * 0.6 + petal.phase);
      ctx.fillStyle = 'rgba(246, 176, 194, 0.95)';
      ctx.beginPath();
      // The short radius changes between 0.3 and 0.75 of the long one, which looks as if the petal
      // were tumbling.
      ctx.ellipse(
        0,
        0,
        petal.r,
        petal.r * (0.3 + 0.45 * Math.abs(Math.sin(t * 0.9 + petal.phase))),
        0,
        0,
        TAU,
      );
      ctx.fill();
      ctx.restore();
    }
  };
}

function tea() {
  const table = still((ctx) => {
    fill(ctx, down(ctx, 0, H, '#3c4a40', '#5d6a52', ['#78795a', 0.66], ['#8a6242', 0.67], '#4b3020'));
    ctx.save();
    // The blur applies to the spots of light in the background. The restore below ends it, and the
    // window light is drawn without it.
    ctx.filter = 'blur(13px)';
    for (const [x, y, r] of many(26, 41, (roll) => [roll() * W, roll() * H * 0.55, 14 + roll() * 40])) {
      disc(ctx, x, y, r, 'rgba(190, 206, 140, 0.2)');
    }
    ctx.restore();
    glow(ctx, W * 0.14, 0, 480, '255, 236, 190', 0.55);
  });
  const cup = still((ctx) => {
    const [x, y] = [W * 0.5, H * 0.6];
    ctx.fillStyle = 'rgba(30, 16, 8, 0.45)';
    // The shadow is blurred and the cup is not, so the filter has to be switched off again before
    // the body is drawn.
    ctx.filter = 'blur(9px)';
    ctx.beginPath();
    ctx.ellipse(x + 26, y + 98, 120, 17, 0, 0, TAU);
    ctx.fill();
    ctx.filter = 'none';
    ctx.fillStyle = withStops(ctx.createLinearGradient(x - 96, 0, x + 96, 0), [
      '#f2f1e4',
      '#cfd9cc',
      '#8ea79a',
      '#5f7a70',
    ]);
    ctx.beginPath();
    // The bowl runs from the rim, 96 pixels to either side, to a foot of 38 pixels, 94 pixels
    // lower.
    ctx.moveTo(x - 96, y);
    ctx.bezierCurveTo(x - 92, y + 66, x - 52, y + 92, x - 38, y + 94);
    ctx.lineTo(x + 38, y + 94);
    ctx.bezierCurveTo(x + 52, y + 92, x + 92, y + 66, x + 96, y);
    ctx.fill();
    // The rim, the inner wall and the tea are ellipses of falling size, so each covers the middle
    // of the one before. The two inner ones lie 2 pixels lower.
    for (const [rx, ry, style] of [
      [96, 23, '#e6ebdd'],
      [89, 19, '#a8b8a4'],
      [84, 16, down(ctx, y - 16, y + 16, '#8a5a20', '#d09a44')],
    ]) {
      ctx.fillStyle = style;
      ctx.beginPath();
      ctx.ellipse(x, y + (rx < 90 ? 2 : 0), rx, ry, 0, 0, TAU);
      ctx.fill();
    }
    ctx.fillStyle = 'rgba(255, 246, 214, 0.55)';
    ctx.beginPath();
    ctx.ellipse(x - 34, y - 2, 26, 4, -0.08, 0, TAU);
    ctx.fill();
  });
  return (ctx, t) => {
    ctx.drawImage(table, 0, 0);
    ctx.drawImage(cup, 0, 0);
    for (let puff = 0; puff < 64; puff++) {
      // The 64 puffs are spread evenly over a cycle of about 9 seconds. So many faint, overlapping
      // puffs look like steady steam, and a puff that starts again is not noticed.
      const age = (t * 0.11 + puff / 64) % 1;
      // Neighbouring puffs take the lanes 0, 2, 4, 1 and 3, so puffs that follow each other do not
      // rise as one column.
      const lane = (puff * 7) % 5;
      // The sideways noise is multiplied by the age. The steam leaves the cup in five fixed lanes,
      // up to 34 pixels from the middle, and wavers by up to 75 pixels at the top.
      const x =
        W * 0.5 + (lane - 2) * 17 * (1 - age * 0.4) + (noise(age * 4 - t * 0.2, lane) - 0.5) * 150 * age;
      // A puff fades in during the first 15 percent of its life and then fades out slowly. It is
      // invisible at both ends of the cycle, so the jump back to the cup does not show.
      const fade = smooth(clamp(age / 0.15)) * (1 - age) ** 1.3;
      glow(ctx, x, H * 0.59 - age * 250, 26 + age * 44, '255, 252, 238', 0.12 * fade);
    }
  };
}

function bamboo() {
  // Draws a leaf that starts at `x`, `y` and points along `angle`. An angle of 0 is to the right,
  // and positive angles turn downwards.
  const leaf = (ctx, x, y, length, angle, colour) => {
    ctx.save();
    ctx.translate(x, y);
    ctx.rotate(angle);
    ctx.fillStyle = colour;
    ctx.beginPath();
    ctx.moveTo(0, 0);
    ctx.quadraticCurveTo(length * 0.35, -length * 0.12, length, 0);
    ctx.quadraticCurveTo(length * 0.35, length * 0.12, 0, 0);
    ctx.fill();
    ctx.restore();
  };
  // Three rows from far to near, with fewer, thicker and darker stems. The seeds must stay 5, 6
  // and 7: `row.seed - 5` is also the index for the number of leaves on a stem.
  const rows = [
    { count: 17, width: 8, stem: ['#a9c6a2', '#c3d8b6'], leaf: 'rgba(150, 186, 142, 0.75)', seed: 5 },
    { count: 10, width: 15, stem: ['#6f9c6c', '#9dc08a'], leaf: 'rgba(96, 146, 92, 0.85)', seed: 6 },
    { count: 5, width: 28, stem: ['#2f5a3e', '#6d9a5c'], leaf: 'rgba(38, 84, 56, 0.95)', seed: 7 },
  ].map((row) => ({
    ...row,
    stems: many(row.count, row.seed, (roll, index) => ({
      x: ((index + 0.15 + roll() * 0.7) / row.count) * W,
      lean: (roll() - 0.5) * 34,
      gap: row.width * (3.6 + roll()),
      phase: roll() * 9,
      leaves: many([14, 11, 8][row.seed - 5], index * 9 + row.seed, (pick) => ({
        y: pick() * H * 0.75,
        side: pick() < 0.5 ? -1 : 1,
        size: row.width * (1.7 + pick() * 1.7),
        droop: 0.3 + pick() * 0.8,
        far: pick(),
      })),
    })),
  }));
  return (ctx, t) => {
    fill(ctx, down(ctx, 0, H, '#eef3d2', '#d5e6c2', '#b5d2ae', '#8fb898'));
    glow(ctx, W * 0.34, H * 0.12, 380, '255, 255, 226', 0.85);
    for (const [index, { width, stem, leaf: green, stems }] of rows.entries()) {
      for (const { x, lean, gap, phase, leaves } of stems) {
        const sway = Math.sin(t * 0.55 + phase) * (3 + width * 0.28);
        // Gives the middle of the stem at a height. The foot is fixed, and the top moves by the
        // full lean and sway. The clamp matters at both ends: above the frame the share would
        // exceed 1, and below it a negative number to the power 1.4 would be NaN.
        const at = (y) => x + (lean + sway) * clamp(1 - y / H) ** 1.4;
        for (let y = -10; y < H; y += gap) {
          // A piece begins where the previous one ends, as both use the same function. The lower
          // edge stops a tenth of the width short, which leaves the thin line of a joint.
          const [from, to] = [at(y), at(y + gap)];
          ctx.fillStyle = withStops(ctx.createLinearGradient(from - width / 2, 0, from + width / 2, 0), [
            stem[0],
            stem[1],
            stem[0],
          ]);
          ctx.beginPath();
          ctx.moveTo(from - width * 0.5, y);
          ctx.lineTo(from + width * 0.5, y);
          ctx.lineTo(to + width * 0.5, y + gap - width * 0.1);
          ctx.lineTo(to - width * 0.5, y + gap - width * 0.1);
          ctx.fill();
        }
        for (const { y, side, size, droop, far } of leaves) {
          const flutter = Math.sin(t * 1.3 + phase + y) * 0.09;
          // Leaves start at the side of the stem or a little outside it. `at` is used here too, so
          // they move together with the stem.
          const tip = at(y) + side * (width * 0.5 + far * width * 1.6);
          // On the left side the angle is mirrored. A droop of 0.5 is 0.5 on the right and pi -
          // 0.5 on the left, and both point outwards and down. The second leaf is shorter and
          // hangs 0.5 steeper.
          leaf(
            ctx,
            tip,
            y + far * 12,
            size * 1.5,
            side > 0 ? droop + flutter : Math.PI - droop - flutter,
            green,
          );
          leaf(
            ctx,
            tip,
            y + far * 12,
            size * 1.2,
            side > 0 ? droop + 0.5 + flutter : Math.PI - droop - 0.5 - flutter,
            green,
          );
        }
      }
      // A pale veil follows each row. The farthest row lies under both veils, the middle one under
      // the second, and the nearest stays clear, as its veil has a strength of 0.
      fill(ctx, `rgba(232, 242, 210, ${[0.34, 0.2, 0][index]})`);
    }
    // Four slanted beams start above the frame and fade to nothing over their length of 560. Their
    // brightness changes slowly, each with its own phase.
    for (let beam = 0; beam < 4; beam++) {
      ctx.save();
      ctx.translate(W * (0.1 + beam * 0.2), -60);
      ctx.rotate(-0.42);
      ctx.fillStyle = down(
        ctx,
        0,
        560,
        `rgba(255, 255, 224, ${0.15 + 0.07 * Math.sin(t * 0.4 + beam * 2)})`,
        'rgba(255, 255, 224, 0)',
      );
      ctx.fillRect(0, 0, 34 + beam * 9, 560);
      ctx.restore();
    }
  };
}

function meadow() {
  const evening = still((ctx) => {
    fill(ctx, down(ctx, 0, H * 0.8, '#7f9cc0', '#d9c3b4', '#ffd592', '#ffb86a'));
    glow(ctx, W * 0.3, H * 0.46, 330, '255, 244, 200', 0.9);
    disc(ctx, W * 0.3, H * 0.46, 32, '#fffbe6');
    land(ctx, hills(H * 0.66, 74, 22, 230), '#c99a72');
    land(ctx, hills(H * 0.74, 56, 26, 200), '#a67f4c');
    ctx.fillStyle = '#5c4a2e';
    ctx.beginPath();
    ctx.moveTo(W * 0.727, H * 0.72);
    ctx.quadraticCurveTo(W * 0.737, H * 0.55, W * 0.722, H * 0.4);
    ctx.lineTo(W * 0.758, H * 0.4);
    ctx.quadraticCurveTo(W * 0.745, H * 0.55, W * 0.756, H * 0.72);
    ctx.fill();
    const crown = many(210, 28, (roll) => {
      // The square root spreads the tufts evenly over the crown. Without it, they would crowd in
      // the middle, as the inner rings have less area.
      const [angle, far] = [roll() * TAU, Math.sqrt(roll())];
      return [Math.cos(angle) * far * 80, Math.sin(angle) * far * 50, 7 + roll() * 8];
    }).sort((a, b) => b[0] + b[1] * 1.5 - a[0] - a[1] * 1.5);
    // The list is sorted from the lower right to the upper left, so the lighter tufts are painted
    // over the darker ones.
    for (const [x, y, r] of crown) {
      // The light comes from the upper left, the side of the sun. The middle of the crown gets
      // 0.5, and a tuft at -60, -24 reaches the limit of 1.
      const light = clamp(0.5 - x / 150 - y / 120);
      disc(
        ctx,
        W * 0.74 + x,
        H * 0.38 + y,
        r,
        `rgb(${mix(84, 190, light)}, ${mix(78, 152, light)}, ${mix(38, 66, light)})`,
      );
    }
    land(ctx, hills(H * 0.83, 26, 29, 300), '#8a6a34');
  });
  // Sorted from far to near, so tall blades in front cover the short ones behind. The bend is from
  // -6 to 14, which makes more of them lean to the right, with the wind.
  const blades = many(620, 33, (roll) => {
    const near = roll();
    return {
      x: roll() * (W + 60) - 30,
      near,
      tall: 34 + near * 92 + roll() * 26,
      bend: (roll() - 0.3) * 20,
      ear: roll() < 0.4,
    };
  }).sort((a, b) => a.near - b.near);
  const seeds = many(24, 35, (roll) => ({
    x: roll() * W,
    y: roll() * H,
    speed: -5 - roll() * 7,
    sway: 34,
    phase: roll() * 9,
  }));
  return (ctx, t) => {
    ctx.drawImage(evening, 0, 0);
    ctx.lineCap = 'round';
    for (const { x, near, tall, bend, ear } of blades) {
      // The feet lie between 0.82 and 1.06 of the height, so the nearest blades start below the
      // frame.
      const foot = H * 0.82 + near * H * 0.24;
      // The wind moves over the field in waves.
      const wind = (Math.sin(x / 120 - t * 1.1) * 0.5 + 0.5) * 20 + Math.sin(t * 2 + x) * 2.2;
      // A near blade moves up to three times as far as a distant one. The tip also sinks by a
      // quarter of the wind, so a blade bends down instead of getting longer.
      const [tipX, tipY] = [x + bend + wind * (0.5 + near), foot - tall + wind * 0.25];
      ctx.strokeStyle = `rgb(${mix(214, 92, near)}, ${mix(164, 74, near)}, ${mix(78, 28, near)})`;
      ctx.lineWidth = 1 + near * 1.5;
      ctx.beginPath();
      ctx.moveTo(x, foot);
      ctx.quadraticCurveTo(x + bend * 0.2, foot - tall * 0.6, tipX, tipY);
      ctx.stroke();
      if (!ear) continue;
      ctx.lineWidth = 3 + near * 2.4;
      ctx.strokeStyle = `rgb(${mix(255, 196, near)}, ${mix(214, 142, near)}, ${mix(132, 62, near)})`;
      ctx.beginPath();
      ctx.moveTo(tipX, tipY);
      // The ear goes on from the tip and leans further with the wind. About four in ten blades
      // have one.
      ctx.lineTo(tipX + 3 + wind * 0.25, tipY - 9 - near * 5);
      ctx.stroke();
    }
    for (const seed of seeds) {
      // The seeds rise, so 4000 keeps y positive here as well, for at least 333 seconds at 12
      // pixels per second. The 16 adds to the drift of `falling`, which makes 24.5 pixels per
      // second to the right.
      const [x, y] = falling({ ...seed, x: seed.x + t * 16, y: seed.y + 4000 }, t);
      glow(ctx, x, y, 5, '255, 250, 226', 0.9);
    }
  };
}

function stars() {
  const pole = [W * 0.42, H * 0.34];
  // The sky is a square that turns around the pole. The farthest corner of the frame is about 529
  // pixels from the pole, and half of the square is 650, so no edge shows at any angle. A pole
  // nearer to a corner may need a larger square.
  const size = 1300;
  const heaven = still(
    (ctx) => {
      ctx.save();
      // The band of faint light is drawn around the middle of the sheet and tilted. The restore
      // then ends the blur and the rotation, so the stars are sharp and spread over the whole
      // square.
      ctx.translate(size / 2, size / 2);
      ctx.rotate(0.7);
      ctx.filter = 'blur(20px)';
      for (const [x, y, r, violet] of many(150, 51, (roll) => [
        (roll() - 0.5) * size,
        (roll() + roll() - 1) * 76 + 60,
        16 + roll() * 40,
        roll(),
      ])) {
        disc(ctx, x, y, r, violet < 0.5 ? 'rgba(160, 140, 220, 0.1)' : 'rgba(130, 190, 226, 0.1)');
      }
      ctx.restore();
      // The seventh power keeps most stars tiny. A radius above 1.3 needs a roll above 0.906, so
      // roughly one star in ten gets a glow.
      const dots = many(1500, 52, (roll) => [roll() * size, roll() * size, 0.35 + roll() ** 7 * 1.9, roll()]);
      for (const [x, y, r, tone] of dots) {
        disc(ctx, x, y, r, tone < 0.2 ? '#ffdcb4' : tone < 0.4 ? '#bcd6ff' : '#ffffff');
        if (r > 1.3) glow(ctx, x, y, r * 6, '210, 226, 255', 0.4);
      }
    },
    { width: size, height: size },
  );
  return (ctx, t) => {
    fill(ctx, down(ctx, 0, H, '#070b22', '#12204a', '#274a72', '#5d7f94'));
    ctx.save();
    ctx.translate(...pole);
    // The angle is negative, so the sky turns counterclockwise, by about 19 degrees in 30 seconds.
    ctx.rotate(-t * 0.011);
    ctx.drawImage(heaven, -size / 2, -size / 2);
    ctx.restore();
    // The progress of a shooting star that is visible between 9 and 10.1 seconds. At 9.55 it is
    // halfway. Outside 0 to 1 nothing is drawn.
    const comet = (t - 9) / 1.1;
    if (comet > 0 && comet < 1) {
      const [x, y] = [W * (0.9 - comet * 0.32), H * (0.1 + comet * 0.2)];
      // The star moves left and down, so the tail fades towards the upper right, along the way it
      // has come.
      ctx.strokeStyle = withStops(ctx.createLinearGradient(x, y, x + 90, y - 32), [
        'rgba(255, 255, 255, 0.9)',
        'rgba(255, 255, 255, 0)',
      ]);
      ctx.lineWidth = 1.6;
      ctx.beginPath();
      ctx.moveTo(x, y);
      ctx.lineTo(x + 90, y - 32);
      ctx.stroke();
    }
    // The hills come after the sky and hide its lower part. The glowing tent stands in front of
    // them and is drawn last.
    land(ctx, hills(H * 0.9, 92, 55, 210), '#16293f');
    land(ctx, hills(H * 0.98, 62, 58, 260), '#080f1c');
    const [x, y] = [W * 0.68, H * 0.935];
    glow(ctx, x, y - 8, 96, '255, 178, 96', 0.5 + 0.05 * noise(t * 2, 2));
    ctx.fillStyle = down(ctx, y - 32, y, '#e08a46', '#ffd08a');
    ctx.beginPath();
    ctx.moveTo(x - 36, y);
    ctx.lineTo(x - 2, y - 34);
    ctx.lineTo(x + 36, y);
    ctx.fill();
    ctx.fillStyle = '#8a4a26';
    ctx.beginPath();
    ctx.moveTo(x - 9, y);
    ctx.lineTo(x - 2, y - 30);
    ctx.lineTo(x + 7, y);
    ctx.fill();
  };
}

function pond() {
  const leaf = (ctx, x, y, r, turn, tone) => {
    ctx.save();
    ctx.translate(x, y);
    ctx.rotate(turn);
    ctx.fillStyle = 'rgba(6, 30, 34, 0.35)';
    ctx.beginPath();
    // The arc leaves out 0.22 radians on either side of its start, and the line to the centre
    // turns that into the notch of the leaf. `turn` sets where the notch points. This first shape
    // is the shadow, shifted by 7 and 9.
    ctx.arc(7, 9, r, 0.22, TAU - 0.22);
    ctx.lineTo(7, 9);
    ctx.fill();
    ctx.fillStyle = round(ctx, 0, 0, r, tone[0], tone[1], [tone[1], 0.9], tone[2]);
    ctx.beginPath();
    ctx.arc(0, 0, r, 0.2, TAU - 0.2);
    ctx.lineTo(0, 0);
    ctx.fill();
    ctx.strokeStyle = 'rgba(220, 240, 190, 0.28)';
    ctx.lineWidth = 1.2;
    for (let vein = 1; vein < 12; vein++) {
      // The eleven veins divide the leaf into equal parts between the two edges of the notch, so
      // none of them runs through the gap.
      const angle = 0.2 + (vein * (TAU - 0.4)) / 12;
      ctx.beginPath();
      ctx.moveTo(0, 0);
      ctx.lineTo(Math.cos(angle) * r * 0.9, Math.sin(angle) * r * 0.9);
      ctx.stroke();
    }
    ctx.restore();
  };
  const lotus = (ctx, x, y, r) => {
    // Three rings of petals, the largest first, so the smaller and paler ones lie on top. Each
    // ring is turned by another angle, which keeps the petals from lining up.
    for (const [ring, count, colour] of [
      [1, 10, '#f08fae'],
      [0.74, 8, '#f9b8ca'],
      [0.48, 6, '#ffe0e6'],
    ]) {
      for (let petal = 0; petal < count; petal++) {
        ctx.save();
        ctx.translate(x, y);
        ctx.rotate((petal * TAU) / count + ring * 2);
        ctx.fillStyle = colour;
        ctx.beginPath();
        ctx.moveTo(0, 0);
        ctx.quadraticCurveTo(r * ring * 0.5, -r * ring * 0.36, r * ring, 0);
        ctx.quadraticCurveTo(r * ring * 0.5, r * ring * 0.36, 0, 0);
        ctx.fill();
        ctx.restore();
      }
    }
    disc(ctx, x, y, r * 0.17, '#ffd76a');
  };
  const fish = (ctx, { path, size, pace }, t, colours) => {
    // The body consists of 12 places where the fish was a moment ago, with the head at 0. It
    // therefore bends along its path by itself. Dividing by the pace keeps a slow fish from being
    // drawn too short.
    const spine = Array.from({ length: 12 }, (_, part) => path(t - (part * 0.1 * size) / pace));
    ctx.lineCap = 'round';
    // Goes from the tail to the head, so the head lies on top. Part 0 serves as the end of the
    // last line, and the first values of both tables below are not used.
    for (let part = 11; part > 0; part--) {
      const [[x, y], [x2, y2]] = [spine[part], spine[part - 1]];
      // The wag is 0 at the head and grows to 3.7 pixels at the tail. The lag for each part lets
      // it run backwards through the body.
      const wag = Math.sin(t * 5 - part * 0.6) * part * 0.34;
      ctx.strokeStyle = colours[[0, 0, 1, 1, 0, 0, 1, 0, 0, 1, 2, 2][part]];
      // The widths swell behind the head, shrink to 4 and grow again to 11, which forms the tail
      // fin. The last colour, which is partly transparent, belongs to these two parts.
      ctx.lineWidth = size * [10, 13, 15, 16, 15, 13, 11, 8, 6, 4, 8, 11][part];
      ctx.beginPath();
      ctx.moveTo(x + wag, y + wag);
      ctx.lineTo(x2 + wag * 0.8, y2 + wag * 0.8);
      ctx.stroke();
    }
  };
  // The position, radius and turn of each leaf, in pixels of the frame. Six of them reach over or
  // near the edges and leave the middle free for the fish.
  const leaves = [
    [92, 84, 74, 0.6],
    [214, 42, 44, 2.4],
    [700, 352, 88, 3.6],
    [588, 404, 50, 1.2],
    [664, 78, 56, 4.6],
    [56, 372, 52, 5.4],
    [742, 200, 40, 0.2],
  ];
  const rings = many(9, 61, (roll) => ({ x: 130 + roll() * 520, y: 60 + roll() * 320, at: roll() * 7 }));
  const carp = [
    {
      // The height swings twice while the side movement swings once, so this fish swims a figure
      // of eight in about 27 seconds.
      path: (t) => [384 + Math.cos(t * 0.23) * 240, 224 + Math.sin(t * 0.46) * 100],
      size: 1.15,
      pace: 1,
      colours: ['#fdf3e6', '#f2693a', 'rgba(255, 236, 220, 0.7)'],
    },
    {
      path: (t) => [360 + Math.cos(-t * 0.19 + 2) * 200, 216 + Math.sin(-t * 0.3 + 1) * 136],
      size: 1,
      pace: 0.72,
      colours: ['#f7a43c', '#ffc76a', 'rgba(255, 206, 130, 0.7)'],
    },
    {
      path: (t) => [400 + Math.cos(t * 0.21 + 3.7) * 270, 220 + Math.sin(t * 0.31 + 4) * 120],
      size: 1.1,
      pace: 1.1,
      colours: ['#f6efe4', '#e8e2d8', 'rgba(255, 255, 255, 0.6)'],
    },
  ];
  return (ctx, t) => {
    fill(ctx, round(ctx, W * 0.42, H * 0.36, 560, '#3f8a86', '#236468', '#123f48'));
    for (const swimmer of carp) {
      ctx.save();
      ctx.translate(9, 15);
      // The shadow uses the same time as the fish, so both have the same pose. It needs three
      // equal colours, as the body picks its colour by index.
      fish(ctx, swimmer, t + 40, Array(3).fill('rgba(6, 34, 40, 0.22)'));
      ctx.restore();
      fish(ctx, swimmer, t + 40, swimmer.colours);
    }
    // This veil tints the fish as if they were under water. Rings, leaves and flowers are drawn
    // later and keep their full colours, as they are on the surface.
    fill(ctx, 'rgba(40, 110, 110, 0.16)');
    for (const { x, y, at } of rings) {
      // A ring spreads for 3.4 seconds and then pauses for the rest of its 7 seconds. `at` shifts
      // the start, so the drops do not fall together.
      const age = ((t + at) % 7) / 3.4;
      if (age > 1) continue;
      for (const [lag, strength] of [
        [0, 0.5],
        [0.2, 0.3],
      ]) {
        // The second ring follows later. At an age of 0.5 the radii are 37 and 22. Before its
        // start the radius would be negative, which the canvas rejects with an error.
        if (age < lag) continue;
        ctx.strokeStyle = `rgba(222, 246, 238, ${strength * (1 - age) * 0.8})`;
        ctx.lineWidth = 1.5;
        ctx.beginPath();
        ctx.ellipse(x, y, (age - lag) * 74, (age - lag) * 74, 0, 0, TAU);
        ctx.stroke();
      }
    }
    for (const [index, [x, y, r, turn]] of leaves.entries()) {
      const [dx, dy] = [Math.sin(t * 0.3 + index) * 3, Math.cos(t * 0.26 + index * 2) * 3];
      leaf(
        ctx,
        x + dx,
        y + dy,
        r,
        turn + Math.sin(t * 0.2 + index) * 0.03,
        index % 2 ? ['#a9cf7c', '#5d9c5e', '#3f7c50'] : ['#b6d68a', '#6fae68', '#4a8a58'],
      );
    }
    lotus(ctx, 148 + Math.sin(t * 0.3) * 3, 132, 42);
    lotus(ctx, 640 + Math.sin(t * 0.27 + 1) * 3, 318, 36);
  };
}

function dunes() {
  // Draws a camel with its feet at 0 and its body above, so `y` is the ground below it. The sizes
  // are units that `size` scales, and the small bobbing is applied before the scaling.
  const camel = (ctx, x, y, size, t, phase) => {
    ctx.save();
    ctx.translate(x, y + Math.sin(t * 3 + phase) * 0.5);
    ctx.scale(size, size);
    ctx.strokeStyle = '#4a2418';
    ctx.fillStyle = '#4a2418';
    ctx.lineCap = 'round';
    ctx.lineWidth = 1.9;
    // The legs of each pair swing half a turn apart, so one goes forward while the other goes
    // back. The hips stay fixed, and the feet move by up to 3.4 units.
    for (const [hip, turn] of [
      [-8, 0],
      [-6, Math.PI],
      [7, Math.PI * 0.6],
      [9, Math.PI * 1.6],
    ]) {
      ctx.beginPath();
      ctx.moveTo(hip, -13);
      ctx.lineTo(hip + Math.sin(t * 3 + phase + turn) * 3.4, 0);
      ctx.stroke();
    }
    ctx.beginPath();
    ctx.moveTo(-12, -13);
    ctx.bezierCurveTo(-13, -21, -9, -20, -6, -25);
    ctx.bezierCurveTo(-3, -27, -2, -20, 0, -20);
    ctx.bezierCurveTo(2, -20, 3, -27, 6, -25);
    ctx.bezierCurveTo(9, -21, 12, -20, 12, -14);
    ctx.quadraticCurveTo(0, -9, -12, -13);
    ctx.fill();
    ctx.lineWidth = 3;
    ctx.beginPath();
    ctx.moveTo(11, -16);
    ctx.quadraticCurveTo(18, -14, 18.5, -25);
    ctx.lineTo(22.5, -25.5);
    ctx.stroke();
    ctx.restore();
  };
  const desert = still((ctx) => {
    fill(ctx, down(ctx, 0, H * 0.75, '#d98a6a', '#f0b184', '#fbd9a6', '#fff0cc'));
    glow(ctx, W * 0.7, H * 0.3, 300, '255, 250, 224', 0.85);
    disc(ctx, W * 0.7, H * 0.3, 40, '#fffaea');
    land(ctx, hills(H * 0.66, 60, 71, 300), '#eab98a');
    land(ctx, hills(H * 0.72, 70, 74, 260), '#dd9f6c');
  });
  // The line of the near dune. The sand, the camels and the blown grains use the same function, so
  // a change here moves them together.
  const crest = (x) => H * 0.73 - 40 * Math.sin((x / W) * 2.6 + 0.5) + 9 * Math.sin(x / 90);
  const near = still((ctx) => {
    land(ctx, crest, down(ctx, H * 0.6, H, '#d4824c', '#a8552f'));
    ctx.fillStyle = down(ctx, H * 0.6, H, '#f1b47a', '#d98a50');
    ctx.beginPath();
    ctx.moveTo(0, H);
    for (let x = 0; x <= W * 0.62; x += 6) ctx.lineTo(x, crest(x));
    ctx.bezierCurveTo(W * 0.52, H * 0.8, W * 0.66, H * 0.86, W * 0.5, H);
    ctx.fill();
    // The path that was just filled is still the current one, so the ripples stay within the light
    // side of the dune. The clip is not undone, so whatever is added to this sheet later is cut
    // off as well.
    ctx.clip();
    ctx.lineWidth = 1.1;
    for (let row = 0; row < 22; row++) {
      ctx.strokeStyle = 'rgba(150, 78, 40, 0.16)';
      ctx.beginPath();
      for (let x = 0; x <= W * 0.7; x += 8) {
        ctx.lineTo(x, crest(x) + 15 + row * 10 + Math.sin(x / 22 + row * 0.8) * 2.4);
      }
      ctx.stroke();
    }
  });
  const sand = many(60, 78, (roll) => ({ x: roll() * W, off: roll() * 14, speed: 30 + roll() * 50 }));
  return (ctx, t) => {
    ctx.drawImage(desert, 0, 0);
    for (let index = 0; index < 5; index++) {
      // The caravan walks at 7.5 pixels per second and does not start again. The first in line,
      // 248 pixels ahead of the last, reaches the right edge after 60 seconds.
      const x = 70 + t * 7.5 + index * 62;
      // The feet are 3 pixels below the crest. The near dune is drawn afterwards and covers them,
      // so the camels walk behind its edge.
      camel(ctx, x, crest(x) + 3, 1.35, t, index * 1.3);
    }
    ctx.drawImage(near, 0, 0);
    for (const { x, off, speed } of sand) {
      // A grain that leaves at the right comes back at the left, and follows the crest at its own
      // height.
      const at = (x + t * speed) % W;
      ctx.fillStyle = 'rgba(255, 226, 180, 0.4)';
      ctx.fillRect(at, crest(at) - off, 9, 1);
    }
  };
}

function boat() {
  // Draws hills like a wash of ink: strong at the ridge and transparent at the foot. The hills
  // behind stay visible there, which looks like mist in the valleys.
  const wash = (ctx, base, size, seed, wide, tone) => {
    const line = hills(base, size, seed, wide);
    land(
      ctx,
      line,
      down(ctx, base - size, base, `rgba(${tone}, 0.85)`, `rgba(${tone}, 0.42)`, `rgba(${tone}, 0)`),
      3,
    );
  };
  const shore = H * 0.62;
  const scroll = still((ctx) => {
    fill(ctx, down(ctx, 0, H, '#e9e6da', '#f1eee2', '#dfe3dc', '#c9d2cf'));
    disc(ctx, W * 0.79, H * 0.2, 25, '#c9574a');
    wash(ctx, shore, 200, 81, 150, '150, 168, 172');
    wash(ctx, shore + 4, 150, 84, 130, '104, 128, 136');
    wash(ctx, shore + 8, 84, 88, 110, '62, 86, 96');
  });
  const lines = many(54, 85, (roll) => ({
    x: roll() * W,
    y: shore + 10 + roll() ** 1.4 * (H - shore),
    w: 14 + roll() * 60,
    phase: roll() * 9,
  }));
  return (ctx, t) => {
    ctx.drawImage(scroll, 0, 0);
    for (let band = 0; band < 5; band++) {
      // The bands of mist move at 5 to 9 pixels per second. Stretching makes each about 255 pixels
      // wide to either side, so it starts again when it is almost completely outside the frame.
      const x = ((band * 230 + t * (5 + band)) % (W + 500)) - 250;
      ctx.save();
      ctx.translate(x, shore - 18 - band * 17);
      ctx.scale(4.4, 0.42);
      glow(ctx, 0, 0, 58, '246, 245, 238', 0.75);
      ctx.restore();
    }
    for (const { x, y, w, phase } of lines) {
      // The lines on the water fade between 0 and 0.2, each in its own phase.
      ctx.fillStyle = `rgba(70, 96, 104, ${0.1 + 0.1 * Math.sin(t * 0.8 + phase)})`;
      ctx.beginPath();
      ctx.ellipse(x + Math.sin(t * 0.3 + phase) * 7, y, w, 0.9, 0, 0, TAU);
      ctx.fill();
    }
    // The parts of the boat are placed relative to this point, so they drift to the right and bob
    // together. The shadow, hull, cabin and boatman follow in the order in which they overlap.
    const [x, y] = [W * 0.27 + t * 5, H * 0.8 + Math.sin(t * 0.9) * 1.6];
    ctx.fillStyle = 'rgba(40, 60, 68, 0.22)';
    ctx.beginPath();
    ctx.ellipse(x, y + 15, 86, 6, 0, 0, TAU);
    ctx.fill();
    ctx.fillStyle = '#2c3c42';
    ctx.beginPath();
    ctx.moveTo(x - 88, y - 9);
    ctx.quadraticCurveTo(x, y + 26, x + 92, y - 13);
    ctx.quadraticCurveTo(x, y + 9, x - 88, y - 9);
    ctx.fill();
    ctx.fillStyle = '#55666a';
    ctx.beginPath();
    ctx.moveTo(x - 36, y + 2);
    ctx.quadraticCurveTo(x - 6, y - 46, x + 26, y + 2);
    ctx.fill();
    ctx.fillStyle = '#2c3c42';
    ctx.beginPath();
    ctx.moveTo(x + 46, y + 2);
    ctx.quadraticCurveTo(x + 47, y - 27, x + 56, y - 30);
    ctx.quadraticCurveTo(x + 66, y - 26, x + 66, y);
    ctx.fill();
    ctx.fillStyle = '#8b7a55';
    ctx.beginPath();
    ctx.moveTo(x + 38, y - 28);
    ctx.lineTo(x + 56, y - 45);
    ctx.lineTo(x + 74, y - 28);
    ctx.fill();
    ctx.strokeStyle = '#2c3c42';
    ctx.lineWidth = 2;
    ctx.beginPath();
    ctx.moveTo(x + 64, y - 18);
    // The lower end of the pole swings at the same rate as the boat bobs, so the two movements
    // belong together.
    ctx.lineTo(x + 104 + Math.sin(t * 0.9) * 4, y + 22);
    ctx.stroke();
    ctx.lineWidth = 1.5;
    for (let bird = 0; bird < 5; bird++) {
      // The remainder gives the birds the heights 0, 24, 12, 0 and 24, so the flock is not a
      // straight line. It flies to the left, against the boat.
      const [bx, by] = [W * 0.56 - t * 7 + bird * 24, H * 0.22 + ((bird * 5) % 3) * 12];
      const wing = Math.sin(t * 4 + bird) * 4;
      ctx.beginPath();
      ctx.moveTo(bx - 9, by - wing);
      ctx.quadraticCurveTo(bx - 3, by - 3, bx, by);
      ctx.quadraticCurveTo(bx + 3, by - 3, bx + 9, by - wing);
      ctx.stroke();
    }
  };
}

function autumn() {
  // The trees in the background: patches of foliage and dark trunks, blurred together. The trunks
  // start above the frame, so their blurred ends are not seen.
  const wood = still(
    (ctx) => {
      fill(ctx, down(ctx, 0, H, '#f3cf86', '#e9a452', '#c96f34', '#7d3f26'));
      for (const [x, y, r, tone] of many(90, 91, (roll) => [
        roll() * W,
        roll() * H * 0.8,
        16 + roll() * 42,
        roll(),
      ])) {
        disc(
          ctx,
          x,
          y,
          r,
          tone < 0.4
            ? 'rgba(255, 222, 130, 0.3)'
            : tone < 0.75
              ? 'rgba(232, 120, 50, 0.3)'
              : 'rgba(150, 60, 40, 0.25)',
        );
      }
      for (const [x, w] of many(9, 92, (roll) => [roll() * W, 7 + roll() * 20])) {
        ctx.fillStyle = 'rgba(74, 40, 30, 0.55)';
        ctx.fillRect(x, -20, w, H * 0.9);
      }
    },
    { blur: 5 },
  );
  // Draws a fan-shaped leaf around the origin, with a notch at the top and a stalk below. The
  // caller moves, turns and scales the canvas first.
  const ginkgo = (ctx, r, colour) => {
    ctx.fillStyle = colour;
    ctx.beginPath();
    ctx.moveTo(0, r * 0.5);
    ctx.quadraticCurveTo(-r * 0.3, r * 0.1, -r, -r * 0.2);
    ctx.quadraticCurveTo(-r * 0.8, -r * 0.85, -r * 0.08, -r * 0.82);
    ctx.lineTo(0, -r * 0.5);
    ctx.lineTo(r * 0.08, -r * 0.82);
    ctx.quadraticCurveTo(r * 0.8, -r * 0.85, r, -r * 0.2);
    ctx.quadraticCurveTo(r * 0.3, r * 0.1, 0, r * 0.5);
    ctx.fill();
    ctx.strokeStyle = colour;
    ctx.lineWidth = r * 0.09;
    ctx.beginPath();
    ctx.moveTo(0, r * 0.4);
    ctx.quadraticCurveTo(r * 0.05, r * 0.8, r * 0.16, r * 1.15);
    ctx.stroke();
  };
  const colours = ['#ffd257', '#f8b83a', '#ffe08a', '#ef9a34', '#e2762e'];
  const ground = still((ctx) => {
    for (const [x, y, r, turn, tone] of many(420, 96, (roll) => [
      roll() * W,
      H * (0.86 + roll() * 0.16),
      8 + roll() * 12,
      roll() * TAU,
      roll(),
    ])) {
      ctx.save();
      ctx.translate(x, y);
      // The scaling comes before the rotation, so a leaf is flattened vertically whichever way it
      // is turned, and seems to lie on the ground. The other order would squash it along its own
      // axis.
      ctx.scale(1, 0.5);
      ctx.rotate(turn);
      ginkgo(ctx, r, colours[Math.floor(tone * 5)]);
      ctx.restore();
    }
  });
  // Near leaves are larger and faster. Sorting by radius is therefore also sorting by distance,
  // and the large leaves are painted last.
  const leaves = many(48, 94, (roll) => {
    const near = roll() ** 2;
    return {
      x: roll() * W,
      y: roll() * H,
      speed: 20 + near * 40,
      sway: 24 + roll() * 34,
      phase: roll() * 9,
      r: 7 + near * 17,
      colour: colours[Math.floor(roll() * 5)],
    };
  }).sort((a, b) => a.r - b.r);
  return (ctx, t) => {
    ctx.drawImage(wood, 0, 0);
    glow(ctx, W * 0.36, H * 0.08, 420, '255, 244, 190', 0.6);
    ctx.drawImage(ground, 0, 0);
    for (const leaf of leaves) {
      ctx.save();
      // The margin of 34 is larger than the default, as the largest leaf has a radius of 24 and
      // its stalk reaches 28 pixels. Leaves thus wrap around outside the frame.
      ctx.translate(...falling(leaf, t, 34));
      ctx.rotate(Math.sin(t * 0.8 + leaf.phase) * 1.1 + leaf.phase);
      // The width changes between 0.35 and 1, as if the leaf turned in the air. It does not reach
      // 0, where the leaf would vanish for a moment.
      ctx.scale(0.35 + 0.65 * Math.abs(Math.cos(t * 0.7 + leaf.phase)), 1);
      ginkgo(ctx, leaf.r, leaf.colour);
      ctx.restore();
    }
  };
}

function fireflies() {
  const wood = still((ctx) => {
    fill(ctx, down(ctx, 0, H, '#0d2233', '#1c4750', '#2f6a5c', '#123026'));
    glow(ctx, W * 0.5, H * 0.5, 360, '170, 226, 180', 0.28);
    for (const [row, colour, seed] of [
      [0, '#1d4a4a', 101],
      [1, '#12343a', 102],
      [2, '#08191f', 103],
    ]) {
      // Rows of trunks from far to near, with 18, 11 and 5 trees. They curve to their lean at the
      // top and get wider at the foot.
      for (const [x, w, lean] of many([18, 11, 5][row], seed, (roll) => [
        roll() * W,
        5 + row * 8 + roll() * 8,
        (roll() - 0.5) * 30,
      ])) {
        // The nearest trunks leave out the middle, from 192 to about 553, so the view into the
        // wood stays open.
        if (row === 2 && x > W * 0.25 && x < W * 0.72) continue;
        ctx.fillStyle = colour;
        ctx.beginPath();
        ctx.moveTo(x - w * 0.8, H);
        ctx.quadraticCurveTo(x - w * 0.4, H * 0.6, x + lean - w * 0.4, -5);
        ctx.lineTo(x + lean + w * 0.4, -5);
        ctx.quadraticCurveTo(x + w * 0.4, H * 0.6, x + w * 0.8, H);
        ctx.fill();
      }
      // The veil after each row makes the distant trunks paler. The nearest row gets none.
      fill(ctx, `rgba(80, 160, 140, ${[0.12, 0.06, 0][row]})`);
    }
    land(ctx, hills(H * 0.95, 30, 106, 200), '#061412');
    ctx.strokeStyle = '#061412';
    ctx.lineWidth = 1.8;
    for (const [x, tall, bend] of many(260, 107, (roll) => [
      roll() * W,
      26 + roll() * 58,
      (roll() - 0.5) * 30,
    ])) {
      ctx.beginPath();
      ctx.moveTo(x, H);
      ctx.quadraticCurveTo(x, H - tall * 0.7, x + bend, H * 0.97 - tall);
      ctx.stroke();
    }
  });
  const flies = many(52, 108, (roll) => ({
    x: roll() * W,
    y: H * (0.34 + roll() * 0.6),
    near: roll(),
    phase: roll() * 20,
    pace: 0.5 + roll() * 0.5,
  }));
  return (ctx, t) => {
    ctx.drawImage(wood, 0, 0);
    for (const { x, y, near, phase, pace } of flies) {
      // The two directions swing at different rates, so a firefly wanders around its home without
      // repeating a simple loop. It stays within 46 pixels sideways and 22 up or down.
      const at = [x + Math.sin(t * 0.3 * pace + phase) * 46, y + Math.sin(t * 0.43 * pace + phase * 2) * 22];
      // The light is off while the sine is below about -0.56 and full above about 0.69, with a
      // soft change between them. Depending on the pace, one cycle takes 4 to 8 seconds.
      const shine = smooth(clamp(Math.sin(t * pace * 1.5 + phase) * 0.8 + 0.45));
      glow(ctx, ...at, 9 + near * 23, '214, 255, 120', 0.62 * shine);
      disc(ctx, ...at, 0.9 + near * 1.4, `rgba(252, 255, 214, ${shine})`);
    }
  };
}

function kite() {
  // Draws a cloud on a small sheet of its own. Squaring the roll gathers the puffs near the lower
  // line, and puffs far from the middle are smaller, which gives a flat base and thin ends.
  const cloud = (seed, size) =>
    still(
      (ctx) => {
        for (const [x, y, r] of many(46, seed, (roll) => [
          150 + (roll() + roll() - 1) * 120,
          96 - roll() ** 2 * 44,
          12 + roll() * 26,
        ])) {
          disc(
            ctx,
            x,
            y,
            r * (1 - Math.abs(x - 150) / 260),
            down(ctx, 30, 124, '#ffffff', '#fbfdff', '#c4d9ea'),
          );
        }
      },
      { blur: 3, width: 300, height: 150 * size },
    );
  // Each cloud has another seed and thus another shape. Sorting by size puts the small, distant
  // ones behind the large ones.
  const clouds = many(9, 111, (roll, index) => ({
    sheet: cloud(120 + index, 1),
    x: roll() * (W + 400),
    y: roll() * H * 0.62 - 26,
    size: 0.6 + roll() * 0.9,
    speed: 3 + roll() * 5,
  })).sort((a, b) => a.size - b.size);
  const field = still((ctx) => {
    land(ctx, hills(H * 0.93, 70, 131, 260), '#8fc0a0');
    land(ctx, hills(H * 0.98, 54, 134, 220), '#64a47c');
    land(ctx, hills(H * 1.01, 30, 137, 300), '#3f8460');
  });
  return (ctx, t) => {
    fill(ctx, down(ctx, 0, H, '#3f8fc4', '#7dbcdc', '#c2e2ea', '#eef6ee'));
    for (const { sheet, x, y, size, speed } of clouds) {
      ctx.drawImage(sheet, ((x + t * speed) % (W + 400)) - 360, y, 300 * size, 150 * size);
    }
    const [x, y] = [W * 0.6 + Math.sin(t * 0.5) * 34, H * 0.33 + Math.sin(t * 0.83) * 15];
    const turn = -0.4 + Math.sin(t * 0.5 + 0.6) * 0.16;
    ctx.strokeStyle = 'rgba(255, 255, 255, 0.75)';
    ctx.lineWidth = 1;
    ctx.beginPath();
    ctx.moveTo(x, y);
    // The string ends at the raised hand of the figure below, at 0.235 W and 0.9 H. If the figure
    // moves, this point has to move with it.
    ctx.quadraticCurveTo(W * 0.42, H * 0.74, W * 0.235, H * 0.9);
    ctx.stroke();
    ctx.lineWidth = 3.4;
    ctx.lineCap = 'round';
    for (const [side, colour] of [
      [-1, '#f2b33c'],
      [1, '#e2553c'],
    ]) {
      ctx.strokeStyle = colour;
      ctx.beginPath();
      // Draws two tails. Their waves grow from 0 at the kite to 11 pixels at the end, and `side`
      // separates them. They come before the body, which covers where they begin.
      for (let part = 0; part <= 20; part++) {
        const far = part * 5.4;
        ctx.lineTo(
          x + side * 5 + far * 0.75 + 12,
          y + 30 + far * 0.7 + Math.sin(part * 0.5 - t * 3.4 + side) * part * 0.55,
        );
      }
      ctx.stroke();
    }
    ctx.save();
    ctx.translate(x, y);
    ctx.rotate(turn);
    // The points are relative to the middle of the kite. The two long halves come first, and the
    // yellow triangle then covers their upper part.
    for (const [points, colour] of [
      [[0, -46, 33, -8, 0, 40], '#e2553c'],
      [[0, -46, -33, -8, 0, 40], '#f07a4a'],
      [[0, -46, 33, -8, -33, -8], '#f6c04e'],
    ]) {
      ctx.fillStyle = colour;
      ctx.beginPath();
      ctx.moveTo(points[0], points[1]);
      ctx.lineTo(points[2], points[3]);
      ctx.lineTo(points[4], points[5]);
      ctx.fill();
    }
    ctx.restore();
    // The field is drawn over the end of the string, and the figure stands in front of it.
    ctx.drawImage(field, 0, 0);
    const [px, py] = [W * 0.225, H * 0.93];
    ctx.strokeStyle = '#27503c';
    ctx.lineWidth = 4;
    ctx.beginPath();
    ctx.moveTo(px, py);
    ctx.lineTo(px + 9, py - 13);
    ctx.stroke();
    ctx.lineWidth = 7;
    ctx.beginPath();
    ctx.moveTo(px, py);
    ctx.lineTo(px - 1, py + 15);
    ctx.stroke();
    disc(ctx, px, py - 7, 5, '#27503c');
  };
}

/** Colours by time of day: the sky from top to horizon (three), the sun, the farthest and the nearest hill. */
const HOURS = {
  night: ['#0a1030', '#182a55', '#3d5580', '#f1f3ff', '#3c5276', '#080c1c'],
  blue: ['#26356b', '#5a6ea6', '#d6a9a6', '#ffe9cf', '#7a7ea6', '#161a33'],
  dawn: ['#4f6299', '#c99bab', '#ffc79a', '#fff0cf', '#b594a8', '#2a2945'],
  morning: ['#6ea3c4', '#b4d0d3', '#f8ead0', '#fffbea', '#a3bcc0', '#2c4a4c'],
  gold: ['#d08a56', '#f0b96f', '#ffe6ad', '#fffbe2', '#cc9464', '#46291f'],
  dusk: ['#2c2658', '#8a4f82', '#f18d83', '#ffd6ad', '#7c5588', '#1b1631'],
  lilac: ['#8288c0', '#c3b3d9', '#f8dbe0', '#fff6f2', '#a69bc6', '#39365f'],
};

/**
 * Splits a colour such as "#0a1030" into the numbers 10, 16 and 48.
 */
const parts = (hex) => [1, 3, 5].map((start) => Number.parseInt(hex.slice(start, start + 2), 16));
/**
 * Returns three whole numbers instead of a text, so the result can be mixed again. As text they
 * read "10,16,48", which fits into rgb() and rgba().
 */
const blend = (from, to, share) =>
  parts(from).map((part, index) => Math.round(mix(part, parts(to)[index], share)));

/** Hills while the time of day changes. `sun`: start and end of its path, from the left and the top. `water`: the shore. */
const landscape =
  ({ hours, sun: [x0, y0, x1, y1], water, seed }) =>
  (seconds) => {
    // Without water, the shore is the bottom of the frame.
    const shore = (water ?? 1) * H;
    const sky = many(150, seed, (roll) => [roll() * W, roll() * H * 0.6, 0.4 + roll() ** 4 * 1.1]);
    const streaks = many(22, seed + 1, (roll) => ({
      x: roll() * (W + 400),
      y: H * (0.05 + roll() * 0.42),
      w: 70 + roll() * 150,
      speed: 1.5 + roll() * 3,
    }));
    const count = water ? 3 : 5;
    const above = new OffscreenCanvas(W, H);

    const world = (ctx, t) => {
      // The place in the list of hours. With four hours, half of the clip gives 1.5, which is
      // halfway from the second to the third.
      const place = clamp(t / seconds) * (hours.length - 1);
      // At the end of the clip the place is the last index. The limit keeps the hour before it, so
      // that `hour + 1` exists and the blend reaches the last hour exactly.
      const hour = Math.min(Math.floor(place), hours.length - 2);
      const tones = HOURS[hours[hour]].map((tone, index) =>
        blend(tone, HOURS[hours[hour + 1]][index], smooth(place - hour)),
      );
      const [top, middle, horizon, light, far, near] = tones;
      const rgb = (tone) => `rgb(${tone})`;
      fill(ctx, down(ctx, 0, shore * (water ? 1 : 0.72), rgb(top), rgb(middle), rgb(horizon)));
      // The stars fade as the top of the sky gets lighter. For "night" its parts add up to 74,
      // which gives 0.74, and for "dawn" they add up to 330, which gives 0.
      const night = clamp(1 - (top[0] + top[1] + top[2]) / 290);
      for (const [x, y, r] of sky) disc(ctx, x, y, r, `rgba(255, 255, 255, ${night * 0.8})`);
      for (const { x, y, w, speed } of streaks) {
        streak(ctx, ((x + t * speed) % (W + 400)) - 200, y, w * 1.3, String(light), 0.32);
      }
      // The sun moves in a straight line during the clip. It is drawn before the hills, so it
      // rises and sets behind them.
      const [x, y] = [mix(x0, x1, t / seconds) * W, mix(y0, y1, t / seconds) * H];
      glow(ctx, x, y, 250, String(light), 0.7);
      disc(ctx, x, y, 23, rgb(light));
      for (let row = 0; row < count; row++) {
        const nearness = row / (count - 1);
        // Without water, the hills are spread down to just below the frame. With water, they stand
        // close together at the shore, and the last one reaches 2 pixels below it to close the
        // gap.
        const base = water ? mix(shore - 26, shore + 2, nearness) : mix(H * 0.66, H * 1.03, nearness);
        const line = hills(
          base,
          water ? mix(90, 30, nearness) : mix(92, 120, nearness),
          seed + row * 3,
          200 + row * 14,
        );
        const tone = far.map((part, index) => Math.round(mix(part, near[index], nearness ** 1.3)));
        // The foot of a distant hill is mixed with up to half of the horizon colour, which looks
        // like haze. The nearest hill has none.
        const mist = tone.map((part, index) => Math.round(mix(part, horizon[index], 0.5 * (1 - nearness))));
        // Moving the place in the ridge lets the hills slide to the left. Near rows are faster:
        // row 0 moves 0.6 pixels per second and row 4 moves 4.2, as if the viewer travelled.
        land(
          ctx,
          (at) => line(at + t * (0.6 + row * 0.9)),
          down(ctx, base - 110, base, rgb(tone), rgb(mist)),
        );
      }
      // The colour of the nearest hill goes back to the frame function, which tints the water with
      // it.
      return near;
    };

    return (ctx, t) => {
      const depth = world(above.getContext('2d'), t);
      ctx.drawImage(above, 0, 0);
      // Without water, the scene is already complete.
      if (!water) return;
      // The lake mirrors the scene in strips of two pixels. The source moves 1.35 times as fast as
      // the strip, and the clamp keeps it between the top and 3 pixels above the shore, so no
      // strip is taken from below the shoreline.
      for (let y = Math.ceil(shore); y < H; y += 2) {
        const near = (y - shore) / (H - shore);
        // The waves grow towards the viewer, up to 12 pixels. They shift a strip sideways and also
        // change the row that it shows.
        const wave = Math.sin(y * 0.9 - t * 1.4) * near * 5 + Math.sin(y * 0.33 + t * 0.9) * near * 7;
        ctx.drawImage(
          above,
          0,
          clamp((shore - (y - shore) * 1.35 + wave) / shore) * (shore - 3),
          W,
          2,
          wave - 8,
          y,
          W + 16,
          2,
        );
      }
      // The tint gets stronger towards the bottom, so the water looks deeper in front.
      ctx.fillStyle = down(ctx, shore, H, `rgba(${depth}, 0.12)`, `rgba(${depth}, 0.5)`);
      ctx.fillRect(0, shore, W, H - shore);
    };
  };

const sunrise = landscape({
  hours: ['night', 'blue', 'dawn', 'morning'],
  sun: [0.58, 0.84, 0.66, 0.2],
  seed: 43,
});
/**
 * The sun sinks from 0.3 to 0.66 of the height. The shore is at 0.62, so it sets behind the hills
 * before the clip ends.
 */
const lake = landscape({
  hours: ['gold', 'dusk', 'blue'],
  sun: [0.42, 0.3, 0.46, 0.66],
  water: 0.62,
  seed: 42,
});
const dawn = landscape({ hours: ['lilac', 'dawn'], sun: [0.6, 0.44, 0.6, 0.34], seed: 41 });

// Makes the scenes available to the page by name. Calling one prepares it and returns its frame
// function. sunrise, lake and dawn need the length of the clip in seconds for that call, and the
// others take no argument.
Object.assign(globalThis, {
  SCENES: {
    sunrise,
    lake,
    dawn,
    rain,
    candle,
    snow,
    sea,
    lanterns,
    blossom,
    tea,
    bamboo,
    meadow,
    stars,
    pond,
    dunes,
    boat,
    autumn,
    fireflies,
    kite,
  },
});
