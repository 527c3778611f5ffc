// Something small and bright before something huge.
vec3 picture(vec2 p) {
  vec3 sun = hex(0xffc93d), slate = hex(0x4f7fa8);
  vec2 small = vec2(.77, 1.0), huge = vec2(.62, .62);
  float size = .5, r = length(p - small);
  vec3 light = night(p, slate, vec2(1.1, .1));
  vec2 q = (p - huge) / size;
  float d = length(q);
  if (d < 1.) {
    vec3 n = vec3(q, sqrt(1. - d * d));
    vec3 at = vec3(huge, 0) + n * size, to = vec3(small, .62) - at;
    float lit = sat(dot(n, normalize(to))) / (1. + 26. * dot(to, to));
    float pits = .85 + .3 * clouds(q * 9., 4);
    light = vec3(.004) + slate * .012 + mix(slate, sun, .55) * lit * lit * 1.5 * pits;
    light += slate * .35 * pow(sat(dot(n, normalize(vec3(.75, -.62, -.15)))), 3.);
  }
  light += sun * .3 * glow(r - .05, .09);
  vec3 core = mix(vec3(1.6, 1.35, .8), sun * 1.7, smoothstep(.0, .055, r));
  return mix(light, core, smoothstep(.056, .0535, r));
}
