// Candles of glass on a dark floor that mirrors them.
float box(vec2 p, vec2 middle, vec2 half_, float round_) {
  vec2 q = abs(p - middle) - half_ + round_;
  return length(max(q, 0.)) + min(max(q.x, q.y), 0.) - round_;
}
vec3 candles(vec2 p) {
  vec3 aqua = hex(0x35e0d0), blue = hex(0x2f6bff), light = vec3(0);
  for (int i = 0; i < 9; i++) {
    float n = float(i), x = .3 + n * .087;
    float rise = .1 + .5 * pow(n / 8., 1.6) + .07 * sin(n * 2.4);
    float size = .035 + .075 * hash(vec2(n, 4));
    bool falls = i == 2 || i == 5;
    vec3 tint = falls ? blue : mix(blue, aqua, .35 + .65 * n / 8.);
    float top = 1.0 - rise - size, d = box(p, vec2(x, 1.0 - rise), vec2(.026, size), .006);
    float strength = .12 + .88 * n / 8.;
    float inside = smoothstep(.001, -.001, d);
    float fade = sat((p.y - top) / (size * 2.));
    light += tint * strength * inside * (falls ? .12 : mix(.75, .12, fade));
    light += tint * strength * (1.1 * line(d, .002, .002) + .07 * glow(d, .05));
    float wick = box(p, vec2(x, 1.0 - rise - .01), vec2(.0011, size + .05), .001);
    light += tint * strength * .8 * smoothstep(.001, -.001, wick) * (1. - inside);
  }
  return light;
}
vec3 picture(vec2 p) {
  vec3 light = night(p, hex(0x35e0d0), vec2(1., .5));
  float shore = 1.0;
  if (p.y < shore) return light + candles(p);
  float deep = p.y - shore;
  vec2 mirrored = vec2(p.x + .004 * sin(deep * 260.) * deep * 8., shore - deep * 1.1);
  return light + candles(mirrored) * .3 * exp(-deep * 7.) + hex(0x35e0d0) * .12 * line(deep, .002, .002) * p.x * p.x;
}
