// A round table under its lamp: felt, a brass line, a polished rail.
vec3 picture(vec2 p) {
  vec3 wine = hex(0xb3123f), brass = hex(0xffc98a), light = night(p, wine, vec2(.8, .9));
  vec3 way = look(p, vec2(.74, .98), 1.3, .62), from = vec3(0, 4.2, -5.4);
  if (way.y > -.01) return light;
  vec3 at = from + way * (-from.y / way.y);
  vec2 q = at.xz;
  float r = length(q), angle = atan(q.y, q.x);
  float lamp = exp(-.16 * dot(q - vec2(.4, .3), q - vec2(.4, .3)));
  float weave = .9 + .2 * hash(floor(q * 190.));
  vec3 felt = wine * (.015 + .38 * lamp) * weave;
  // A place for each player.
  float seat = (fract(angle / (2. * PI) * 9. + .2) - .5) / 9. * 2. * PI * 1.95;
  vec2 card = abs(vec2(seat, r - 1.95)) - vec2(.27, .36);
  float frame = length(max(card, 0.)) + min(max(card.x, card.y), 0.) - .05;
  felt += brass * .4 * lamp * line(frame, .018, .01);
  felt += brass * .5 * lamp * (line(r - 1.3, .016, .01) + line(r - 2.6, .03, .01));
  float rail = (r - 2.95) / .3;
  vec3 seen = felt;
  if (r > 2.65) {
    vec2 out_ = q / r;
    vec3 n = normalize(vec3(out_ * rail * 1.1, 1.)).xzy;
    float gloss = pow(sat(dot(reflect(way, n), normalize(vec3(.5, .75, .5)))), 18.);
    float top = pow(sat(dot(reflect(way, n), normalize(vec3(-.3, .9, .1)))), 60.);
    seen = hex(0x3a1512) * (.1 + .5 * sat(dot(n, normalize(vec3(.5, .8, .3))))) + brass * (.9 * gloss + .5 * top);
  }
  if (r > 3.25) seen = light;
  return mix(light, seen, mix(.3, 1., calm(p)));
}
