// A polished court, seen from the first row.
vec3 picture(vec2 p) {
  vec3 wood = hex(0xd9833a), lamp = hex(0xffe2b8), light = night(p, wood, vec2(.85, .6));
  vec3 way = look(p, vec2(.55, .96), 1.5, .26), from = vec3(0, 1.7, -4.);
  if (way.y > -.012) return light;
  float far = -from.y / way.y;
  vec2 q = turn(.62) * (from + way * far).xz;
  float plank = floor(q.x * 4.), shift = hash(vec2(plank, 3)) * 5.;
  float board = floor(q.y * .5 + shift);
  float grain = clouds(vec2(q.x * 22., q.y * 1.3 + plank * 7.), 4);
  float near = exp(-far * .05);
  vec3 seen = wood * (.1 + .09 * hash(vec2(plank, board)) + .1 * grain);
  seen *= 1. - .55 * near * line(abs(fract(q.x * 4.) - .5) - .5, .05, .04);
  // The lines of the game.
  vec2 hoop = q - vec2(2.2, 4.6);
  float r = length(hoop), blur = .01 * far * .4;
  float paint = max(line(r - 2.6, .09, blur), line(r - 6.1, .09, blur));
  float key = max(abs(hoop.x) - 2.6, abs(hoop.y + 3.) - 3.);
  seen = mix(seen, hex(0x7d1f12) * .4, .8 * smoothstep(blur, -blur, key));
  paint = max(paint, line(key, .09, blur));
  seen = mix(seen, vec3(.8, .76, .7), paint * .9);
  // Lamps under the roof lie on the varnish.
  float wave = .02 * (noise(q * 5.) - .5);
  for (int i = 0; i < 4; i++) {
    float x = .46 + float(i) * .17 + wave;
    seen += lamp * .32 * exp(-pow((p.x - x) / .035, 2.)) * exp(-pow((p.y - .9) / .17, 2.)) * (.5 + float(i) * .2);
  }
  seen = mix(light, seen * mix(.12, 1.1, calm(p)), exp(-max(far - 4., 0.) * .09));
  return seen;
}
