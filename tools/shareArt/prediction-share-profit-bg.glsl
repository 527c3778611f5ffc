// A fan of fine lines that rises to the right.
float height(float x, float t) {
  return 1.32 - (.12 + .95 * t) * pow(x, 1.5 + 1.9 * t) - .07 * sin(x * 5. + t * 3.2) * x;
}
vec3 picture(vec2 p) {
  vec3 lime = hex(0xa6ff2a), leaf = hex(0x18c964), light = night(p, lime, vec2(1.05, .6));
  for (int i = 0; i < 34; i++) {
    float t = float(i) / 33., here = height(p.x, t);
    float slope = (height(p.x + .002, t) - here) / .002;
    float away = abs(p.y - here) * inversesqrt(1. + slope * slope);
    float strength = (.16 + .84 * t * t * t) * smoothstep(.15, 1., p.x);
    light += mix(leaf, lime, t) * strength * (line(away, .0018, .0018) + .03 * glow(away, .02));
  }
  float under = p.y - height(p.x, 1.);
  return light + leaf * .09 * step(0., under) * exp(-under * 4.) * p.x * p.x;
}
