// One clean arc of light through mist.
vec3 picture(vec2 p) {
  vec3 blood = hex(0xff2440), pale = hex(0xffe3dc);
  vec2 q = turn(-.35) * (p - vec2(.42, 1.0));
  float outer = length(q) - .55, inner = length(q - vec2(-.055, .05)) - .535;
  float along = atan(-q.y, q.x), reach = smoothstep(-.75, .35, along) * smoothstep(2.1, .75, along);
  vec3 light = night(p, blood, vec2(.95, .75));
  float blade = smoothstep(.001, -.001, outer) * smoothstep(-.001, .001, inner);
  float mist = clouds(p * vec2(3., 5.) + clouds(p * 4., 3) * 1.4, 5);
  light += blood * .5 * reach * glow(abs(outer), .13) * (.25 + 1.1 * mist);
  light += blade * reach * mix(blood * .35, pale * .9, smoothstep(-.06, 0., outer));
  light += pale * 2.2 * reach * line(outer, .0035, .003);
  light += blood * .06 * mist * mist * calm(p);
  return light;
}
