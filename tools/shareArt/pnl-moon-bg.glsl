// The moon, large and low, lit from one side.
vec3 picture(vec2 p) {
  vec2 middle = vec2(.76, .92), q = (p - middle) / .43;
  float d = length(q);
  vec3 blue = hex(0x9fc0ff), light = night(p, blue, middle - vec2(0, .3));
  float star = hash(floor(p * 260.));
  light += step(.9988, star) * .35 * step(1.03, d) * hash(floor(p * 260.) + 3.);
  light += blue * .12 * glow(d - 1., .25) * sat(.5 - q.y * .6 + q.x * .3) * step(1., d);
  if (d > 1.) return light;
  vec3 n = vec3(q, sqrt(1. - d * d));
  vec2 map = q * asin(min(d, .999)) / max(d, .001) * 2.1 + 4.;
  float e = .004;
  float here = craters(map, 4);
  vec2 slope = vec2(craters(map + vec2(e, 0), 4) - here, craters(map + vec2(0, e), 4) - here) / e;
  vec3 bumped = normalize(n - vec3(slope * .75, 0));
  vec3 sun = normalize(vec3(.55, -.62, .35));
  float seas = smoothstep(.42, .62, clouds(map * .9 + 2., 5));
  vec3 stone = mix(vec3(.62, .66, .74), vec3(.24, .27, .34), seas);
  float day = sat(dot(bumped, sun)) * smoothstep(-.12, .2, dot(n, sun));
  return stone * (day * 1.15 + .006) + blue * .02 * pow(d, 6.);
}
