// Streaks of speed, cut by the finish line.
vec3 picture(vec2 p) {
  vec3 cyan = hex(0x27d7ff), pink = hex(0xff4fa3), light = night(p, cyan, vec2(.8, .85));
  float finish = .79;
  for (int i = 0; i < 46; i++) {
    float n = float(i), y = .42 + .82 * (n + .7 * hash(vec2(n, 1))) / 46.;
    float head = finish + (hash(vec2(n, 2)) - .72) * .22, tail = .12 + .5 * hash(vec2(n, 3));
    float width = .0012 + .011 * pow(hash(vec2(n, 4)), 4.);
    float along = (p.x - head + tail) / tail;
    if (along < 0. || along > 1.) continue;
    vec3 tint = mix(cyan, pink, smoothstep(.3, .7, hash(vec2(n, 5))));
    float taper = line(p.y - y, width * (.3 + .7 * along) * 2., .002);
    light += tint * pow(along, 3.) * (taper * .9 + .05 * glow(abs(p.y - y), .02));
  }
  // Squares, as on the flag.
  vec2 square = floor((p - vec2(finish + .03, 0)) / .03125);
  float isBand = step(finish + .03, p.x) * step(p.x, finish + .03 + .03125 * 3.);
  float odd = mod(square.x + square.y, 2.);
  float lower = smoothstep(.15, 1., p.y);
  light = mix(light, vec3(.75, .85, .95) * odd * .55 * lower + .004, isBand * lower);
  light += vec3(.9, .97, 1.) * (1.6 * line(p.x - finish, .003, .002) + .16 * glow(abs(p.x - finish), .04)) * smoothstep(0., .8, p.y);
  return light;
}
