// An office tower at night. A few people are still at work.
vec3 picture(vec2 p) {
  vec3 amber = hex(0xffb45c), dusk = hex(0x5b5bd6);
  vec3 light = night(p, dusk, vec2(.95, .2));
  // Two walls meet in an edge, and run away from it.
  float edge = .66, side = p.x < edge ? -1. : 1.;
  float away = abs(p.x - edge) / (side < 0. ? .62 : .42);
  float depth = 1. / max(1. - away * .62, .05);
  float horizon = 1.12;
  vec2 wall = vec2(away * depth * (side < 0. ? 9. : 6.), (p.y - horizon) * depth * 22.);
  float roof = (p.y - horizon) * depth;
  if (roof < -.92 || away > 1.3) return light;
  vec2 cell = floor(wall), at = fract(wall);
  float glass = smoothstep(.12, .16, at.x) * smoothstep(.88, .84, at.x) * smoothstep(.2, .26, at.y) * smoothstep(.84, .78, at.y);
  float chance = hash(cell + side * 40. + 200.);
  float lit = step(.86, chance) * (.35 + .65 * hash(cell + 77.));
  float fade = exp(-away * 1.1) * (side < 0. ? .55 : 1.);
  vec3 face = dusk * (side < 0. ? .012 : .035) * fade;
  vec3 pane = dusk * (.02 + .07 * hash(cell + 5.)) * fade * (side < 0. ? .6 : 1.2);
  pane += amber * lit * fade * (1.4 - .8 * at.y);
  vec3 tower = face + glass * pane + amber * .05 * lit * fade;
  tower += dusk * .5 * line(p.x - edge, .0016, .0016) * smoothstep(.1, .5, p.y);
  return light * .4 + tower * mix(.35, 1., calm(p));
}
