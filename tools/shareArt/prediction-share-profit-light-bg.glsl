// The rising fan on paper, for the light theme.
float height(float x, float t) {
  return 1.32 - (.12 + .95 * t) * pow(x, 1.5 + 1.9 * t) - .07 * sin(x * 5. + t * 3.2) * x;
}
vec3 picture(vec2 p) {
  // What the ink takes from the paper's light.
  vec3 leaf = vec3(2.2, .55, 2.4), lime = vec3(1.1, .12, 2.6), ink = vec3(0);
  for (int i = 0; i < 34; i++) {
    float t = float(i) / 33., here = height(p.x, t);
    float slope = (height(p.x + .002, t) - here) / .002;
    float away = abs(p.y - here) * inversesqrt(1. + slope * slope);
    ink += mix(lime, leaf, t) * (.3 + .9 * t * t) * smoothstep(.15, 1., p.x) * line(away, .0018, .0018);
  }
  float under = p.y - height(p.x, 1.);
  ink += lime * .8 * step(0., under) * exp(-under * 2.2) * p.x * p.x;
  ink += lime * .35 * exp(-4. * dot(p - vec2(1.1, .5), p - vec2(1.1, .5)));
  return vec3(1.75, 1.85, 1.6) * exp(-ink);
}
