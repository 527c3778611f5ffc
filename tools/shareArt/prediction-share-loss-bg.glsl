// Fine lines that fall to the right, and spread where they land.
float height(float x, float t) {
  float fall = smoothstep(.22 + .2 * t, 1.05, x);
  return .5 + .16 * t + (.62 - .5 * t * t + .16 * t) * fall + .035 * sin(x * 7. - t * 3.);
}
vec3 picture(vec2 p) {
  vec3 red = hex(0xff4d5e), ember = hex(0xff8a4c), light = night(p, red, vec2(1., 1.1));
  for (int i = 0; i < 34; i++) {
    float t = float(i) / 33., here = height(p.x, t);
    float slope = (height(p.x + .002, t) - here) / .002;
    float away = abs(p.y - here) * inversesqrt(1. + slope * slope);
    float strength = (.16 + .84 * pow(1. - t, 3.)) * smoothstep(.3, 1., p.x);
    light += mix(ember, red, t) * strength * (line(away, .0018, .0018) + .03 * glow(away, .02));
  }
  return light;
}
