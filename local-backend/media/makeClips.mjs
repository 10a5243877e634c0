// Generates the sample video clips in this folder, each with its first frame as an image. A browser draws the frames, and
// ffmpeg adds a part of the sample music.
//   node local-backend/media/makeClips.mjs            all clips (takes some minutes)
//   node local-backend/media/makeClips.mjs rain snow  only these
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { chromiumOptions } from '../../scripts/browser.mjs';

const FRAMES_PER_SECOND = 24;

/** For each scene of clipScenes.js: duration in seconds, and number of its music track. */
const CLIPS = {
  sunrise: [120, 6],
  lake: [45, 3],
  dawn: [5, 1],
  rain: [26, 4],
  candle: [24, 6],
  snow: [26, 2],
  sea: [28, 3],
  lanterns: [26, 5],
  blossom: [24, 1],
  tea: [24, 1],
  bamboo: [24, 5],
  meadow: [26, 1],
  stars: [28, 6],
  pond: [28, 2],
  dunes: [28, 6],
  boat: [28, 4],
  autumn: [24, 4],
  fireflies: [26, 6],
  kite: [24, 1],
};

const here = (name) => join(import.meta.dirname, name);

function ffmpeg(...options) {
  const child = spawn('ffmpeg', ['-v', 'error', '-y', ...options], { stdio: ['pipe', 'inherit', 'inherit'] });
  const ended = once(child, 'close');
  return {
    async write(frame) {
      if (!child.stdin.write(frame)) await once(child.stdin, 'drain');
    },
    async end() {
      child.stdin.end();
      const [code] = await ended;
      if (code !== 0) throw new Error('ffmpeg has failed');
    },
  };
}

/** Draws one second of a clip. Runs in the browser. */
async function drawSecond([name, seconds, second, framesPerSecond]) {
  const { SCENES } = globalThis;
  if (second === 0) globalThis.clip = SCENES[name](seconds);
  globalThis.canvas ??= new OffscreenCanvas(768, 432);
  const { canvas, clip } = globalThis;
  const frames = [];
  for (let frame = 0; frame < framesPerSecond; frame++) {
    clip(canvas.getContext('2d'), second + frame / framesPerSecond);
    const picture = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.96 });
    frames.push(new Uint8Array(await picture.arrayBuffer()).toBase64());
  }
  return frames;
}

async function make(page, name) {
  const [seconds, track] = CLIPS[name];
  const fade = `afade=t=in:d=1,afade=t=out:st=${seconds - 2}:d=2`;
  const clip = ffmpeg(
    ...['-f', 'image2pipe', '-c:v', 'mjpeg', '-framerate', String(FRAMES_PER_SECOND), '-i', 'pipe:0'],
    ...['-ss', '8', '-t', String(seconds), '-i', here(`track-${track}.m4a`), '-af', fade],
    ...['-c:v', 'libx264', '-preset', 'veryslow', '-crf', '28', '-pix_fmt', 'yuv420p', '-threads', '2'],
    // Keeps the gradients of dark skies, and has a keyframe every two seconds, so that seeking is accurate.
    ...['-x264-params', 'aq-mode=3', '-g', String(2 * FRAMES_PER_SECOND), '-movflags', '+faststart'],
    ...['-c:a', 'aac', '-ac', '1', '-b:a', '40k', '-shortest', here(`${name}.mp4`)],
  );
  for (let second = 0; second < seconds; second++) {
    for (const frame of await page.evaluate(drawSecond, [name, seconds, second, FRAMES_PER_SECOND])) {
      await clip.write(Buffer.from(frame, 'base64'));
    }
  }
  await clip.end();
  await ffmpeg('-i', here(`${name}.mp4`), '-frames:v', '1', '-q:v', '4', here(`${name}.jpg`)).end();
}

/** Writes a clip with a valid header and frames that no player can decode. */
function writeBrokenClip(from, to) {
  const bytes = readFileSync(here(from));
  for (let index = bytes.indexOf('mdat') + 4; index < bytes.length; index++)
    bytes[index] = (index * 151) % 256;
  writeFileSync(here(to), bytes);
}

/** Cuts the middle of a clip to a portrait video. */
const cutToPortrait = (from, to) =>
  ffmpeg(
    ...['-i', here(from), '-vf', 'crop=242:432', '-c:v', 'libx264', '-preset', 'veryslow', '-crf', '28'],
    ...['-g', String(2 * FRAMES_PER_SECOND), '-movflags', '+faststart', '-c:a', 'copy', here(to)],
  ).end();

const wanted = process.argv.slice(2);
const browser = await chromium.launch(chromiumOptions());
const page = await browser.newPage();
await page.addScriptTag({ path: here('clipScenes.js') });
for (const name of wanted.length > 0 ? wanted : Object.keys(CLIPS)) await make(page, name);
await browser.close();
if (wanted.length === 0 || wanted.includes('dawn')) writeBrokenClip('dawn.mp4', 'broken.mp4');
if (wanted.length === 0 || wanted.includes('lanterns')) await cutToPortrait('lanterns.mp4', 'upright.mp4');
