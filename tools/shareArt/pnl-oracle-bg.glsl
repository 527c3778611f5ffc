// A ball of glass with weather in it.
vec3 ball(vec2 p, vec2 middle, float size) {
  vec3 violet = hex(0x9b5cff), ice = hex(0xcfe3ff);
  vec2 q = (p - middle) / size;
  float d = length(q);
  if (d > 1.) return violet * .16 * glow(d - 1., .35);
  float z = sqrt(1. - d * d);
  // Glass turns what is behind it.
  vec2 in_ = q * (1.6 - .9 * z) * 1.4;
  in_ = turn(1.6 * (1. - d)) * in_;
  float smoke = clouds(in_ * 2. + 2. * clouds(in_ * 1.6 + 4., 4), 5);
  vec3 seen = mix(hex(0x2a0f6b), violet, smoothstep(.35, .7, smoke)) * (.06 + 1.2 * smoothstep(.42, .78, smoke));
  seen += ice * 1.4 * pow(smoothstep(.5, .85, smoke), 2.);
  seen *= .35 + .65 * z;
  vec3 n = vec3(q, z);
  seen += violet * .7 * pow(1. - z, 3.) + ice * .35 * pow(1. - z, 6.);
  // A window is mirrored near its edge.
  vec2 pane = turn(.63) * (q - vec2(.43, -.58));
  pane.y += pane.x * pane.x * .55;
  float window = smoothstep(.02, -.02, max(abs(pane.x) - .24, abs(pane.y) - .085));
  return seen + ice * .9 * window * (.55 + .45 * sat(.5 - pane.y * 5.));
}
vec3 picture(vec2 p) {
  vec3 violet = hex(0x9b5cff), light = night(p, violet, vec2(.78, .8));
  vec2 middle = vec2(.74, .8);
  float size = .3, floor_ = middle.y + size + .012;
  vec3 seen = ball(p, middle, size);
  if (p.y > floor_) {
    float deep = p.y - floor_;
    seen = ball(vec2(p.x, floor_ - deep * 1.25), middle, size) * .22 * exp(-deep * 9.);
    float under = length((p - vec2(middle.x, floor_ + .01)) * vec2(1., 5.));
    seen += violet * .35 * glow(under, .16);
  }
  return light + seen;
}
