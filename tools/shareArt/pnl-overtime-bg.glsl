// A clock whose hand has gone on past the full hour.
vec3 picture(vec2 p) {
  vec3 orange = hex(0xff7a1a), hot = hex(0xffd08a);
  vec2 middle = vec2(.63, .86), q = p - middle;
  float r = length(q), angle = atan(q.x, -q.y), dim = mix(.2, 1., calm(p));
  vec3 light = night(p, orange, middle + vec2(.2, -.2));
  float minute = angle / (2. * PI) * 60., off = abs(fract(minute + .5) - .5) / 60. * 2. * PI * r;
  bool isFive = mod(round(minute) + 60., 5.) < .5;
  light += .4 * dim * line(off, isFive ? .005 : .0022, .002) * step(isFive ? .325 : .34, r) * step(r, .362);
  // The hour that is over, and what was played after it.
  float over = 1.18, past = mod(angle + 2. * PI, 2. * PI), band = r - .275, width = .034;
  light += orange * .09 * dim * line(band, width, .002);
  float trail = past < over ? past / over : 0.;
  light += mix(orange, hot, trail * trail) * (.35 + 1.5 * trail * trail) * line(band, width, .002) * step(.001, trail);
  vec2 tip = middle + .275 * vec2(sin(over), -cos(over));
  float end = length(p - tip);
  light += hot * 1.85 * smoothstep(width * .5 + .001, width * .5 - .001, end) * step(over, past);
  light += orange * (.4 * glow(end, .1) + .07 * glow(abs(band), .08) * (past < over ? 1. : .15));
  light += .6 * line(q.x, .0025, .002) * step(q.y, -.235) * step(-.315, q.y);
  for (int i = 0; i < 4; i++) light += orange * .05 * dim * line(r - .06 - float(i) * .045, .0014, .0016);
  return light;
}
