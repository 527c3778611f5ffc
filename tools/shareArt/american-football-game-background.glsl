// A gridiron under floodlights.
vec3 picture(vec2 p) {
  vec3 grass = hex(0x3f9a5c), lamp = hex(0xdff5ff), light = night(p, grass, vec2(.8, .3));
  float horizon = .5;
  for (int i = 0; i < 2; i++) {
    vec2 mast = vec2(.2 + .64 * float(i), .2);
    vec2 q = p - mast;
    for (int k = 0; k < 8; k++) {
      vec2 at = q - vec2(float(k % 4) - 1.5, float(k / 4) - .5) * .022;
      light += lamp * (i == 0 ? .12 : .9) * (smoothstep(.007, .005, length(at)) * 1.5 + .05 * glow(length(at), .03));
    }
    light += lamp * (i == 0 ? .02 : .07) * glow(length(q * vec2(1., 1.2)), .3);
  }
  if (p.y < horizon) return light;
  float z = .32 / (p.y - horizon + .004), x = (p.x - .6) * z * 2.2;
  float stripe = mod(floor(z * 2.), 2.), blur = .012 * z * z * .3 + .004;
  vec3 seen = grass * (.1 + .035 * stripe) * (.8 + .4 * hash(floor(vec2(x, z) * 90.)) * exp(-z * .5));
  float yard = abs(fract(z * 1. + .5) - .5);
  float paint = line(yard, .035, blur);
  float mark = abs(fract(z * 5. + .5) - .5) / 5.;
  paint = max(paint, line(mark, .02, blur) * line(abs(x) - .35, .07, blur));
  paint = max(paint, line(abs(x) - 2.4, .08, blur));
  seen = mix(seen, vec3(.7, .8, .76), paint * .75 * exp(-z * .16));
  seen *= exp(-z * .22) * (.45 + 1.1 * exp(-3. * pow(p.x - .85, 2.)));
  return mix(light, seen * mix(.4, 1.1, calm(p)), smoothstep(0., .16, p.y - horizon));
}
