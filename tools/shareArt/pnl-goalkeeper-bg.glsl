// The net, the moment that something flies into it.
vec2 cord(vec2 p, vec2 hit) {
  vec2 away = p - hit;
  float push = exp(-dot(away, away) * 11.);
  vec2 q = hit + away * (1. - .6 * push) + vec2(.03 * sin(p.y * 5.), .03 * sin(p.x * 6. + 1.));
  // Six-sided meshes.
  vec2 s = vec2(1, 1.7320508), u = q * 13.;
  vec2 a = mod(u, s) - s * .5, b = mod(u - s * .5, s) - s * .5;
  vec2 cell = abs(dot(a, a) < dot(b, b) ? a : b);
  return vec2(.5 - max(dot(cell, s * .5), cell.x), push);
}
vec3 picture(vec2 p) {
  vec3 blue = hex(0x2f74e8), white = hex(0xf2f7ff), light = night(p, blue, vec2(.8, .75));
  vec2 hit = vec2(.74, .82), net = cord(p, hit), shade = cord(p + vec2(.02, -.028), hit);
  // The ball behind it, lit from above.
  vec2 q = (p - hit) / .17;
  float d = length(q);
  if (d < 1.) {
    vec3 n = vec3(q, sqrt(1. - d * d));
    float lit = sat(dot(n, normalize(vec3(.45, -.75, .5))));
    light = mix(blue, white, lit) * (.02 + .75 * lit * lit) * (1. - .6 * smoothstep(.07, .03, shade.x));
  } else light += blue * .22 * glow(d - 1., .9);
  float width = .034 + .02 * net.y, across = net.x / width;
  float twist = .8 + .2 * sin((p.x + p.y) * 900.);
  float lamp = (.1 + .95 * net.y + .12 * sat(.6 - p.y)) * mix(.2, 1., calm(p));
  vec3 rope = mix(blue, white, .35 + .65 * net.y) * lamp * twist * (.3 + .7 * sqrt(sat(1. - across * across)));
  return mix(light, rope, smoothstep(1., .6, across) * mix(.5, 1., calm(p)));
}
