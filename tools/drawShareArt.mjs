// Draws the pictures behind the shared cards. Each is a small shader in tools/shareArt. After changing one:
//   node tools/drawShareArt.mjs            all of them
//   node tools/drawShareArt.mjs moon       only these
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { basename } from 'node:path';
import { chromium } from '@playwright/test';
import { findChromium } from './chromium.mjs';

const SHADERS = 'tools/shareArt';
const PICTURES = 'assets/images/share';
const SIZE = { width: 800, height: 1000 };
/** Every picture is in the app that people download. */
const MOST_BYTES = 60_000;

/** What each shader is written with: `picture` gives a colour for a place on the picture. */
const common = readFileSync(`${SHADERS}/common.glsl`, 'utf8');

const wanted = process.argv.slice(2);
const names = readdirSync(SHADERS)
  .map((file) => basename(file, '.glsl'))
  .filter((name) => name !== 'common' && (wanted.length === 0 || wanted.some((word) => name.includes(word))));

/** Runs in the page: draws one shader and gives back the bytes of a WebP file, as text. */
async function draw({ shader, width, height, mostBytes }) {
  const canvas = Object.assign(document.createElement('canvas'), { width, height });
  const gl = canvas.getContext('webgl2', { preserveDrawingBuffer: true });
  const program = gl.createProgram();
  const corners = `#version 300 es
    void main() { gl_Position = vec4(gl_VertexID == 1 ? 3 : -1, gl_VertexID == 2 ? 3 : -1, 0, 1); }`;
  for (const [type, source] of [
    [gl.VERTEX_SHADER, corners],
    [gl.FRAGMENT_SHADER, shader],
  ]) {
    const part = gl.createShader(type);
    gl.shaderSource(part, source);
    gl.compileShader(part);
    if (!gl.getShaderParameter(part, gl.COMPILE_STATUS)) throw new Error(gl.getShaderInfoLog(part));
    gl.attachShader(program, part);
  }
  gl.linkProgram(program);
  // biome-ignore lint/correctness/useHookAtTopLevel: It belongs to the graphics library.
  gl.useProgram(program);
  // In strips: drawn at once, a picture would take longer than a browser lets a drawing take.
  gl.enable(gl.SCISSOR_TEST);
  for (let y = 0; y < height; y += 50) {
    gl.scissor(0, y, width, 50);
    gl.drawArrays(gl.TRIANGLES, 0, 3);
    gl.finish();
  }
  // Grain hides the bands of dark gradients. What is too fine or too weak, the format smooths away.
  const context = new OffscreenCanvas(width, height).getContext('2d');
  context.drawImage(canvas, 0, 0);
  const clean = context.getImageData(0, 0, width, height);
  let seed = 1;
  const grains = Float32Array.from({ length: width * height }, () => {
    seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0;
    return seed / 2 ** 31 - 1;
  });
  const encode = async (grain, quality) => {
    const grainy = new ImageData(clean.data.slice(), width, height);
    for (let at = 0; at < grainy.data.length; at += 1) {
      if (at % 4 < 3) grainy.data[at] += grain * grains[at >> 2];
    }
    context.putImageData(grainy, 0, 0);
    return context.canvas.convertToBlob({ type: 'image/webp', quality });
  };
  // The busier a picture, the less grain it needs.
  for (const grain of [6, 4, 2, 1]) {
    for (const quality of [0.82, 0.78, 0.74, 0.7]) {
      const file = await encode(grain, quality);
      if (file.size > mostBytes) continue;
      const bytes = new Uint8Array(await file.arrayBuffer());
      return btoa(Array.from(bytes, (byte) => String.fromCharCode(byte)).join(''));
    }
  }
  throw new Error('This picture has too much in it');
}

const browser = await chromium.launch({
  executablePath: findChromium(),
  args: ['--use-angle=swiftshader', '--enable-unsafe-swiftshader', '--ignore-gpu-blocklist'],
});
try {
  mkdirSync(PICTURES, { recursive: true });
  const page = await browser.newPage();
  for (const name of names) {
    const shader = common.replace('PICTURE', () => readFileSync(`${SHADERS}/${name}.glsl`, 'utf8'));
    const content = await page.evaluate(draw, { shader, ...SIZE, mostBytes: MOST_BYTES });
    const bytes = Buffer.from(content, 'base64');
    writeFileSync(`${PICTURES}/${name}.webp`, bytes);
    console.log(`${name}: ${Math.round(bytes.length / 1000)} kB`);
  }
} finally {
  await browser.close();
}
