// Low over a green moon, with another world in its sky.
vec3 picture(vec2 p) {
  vec3 green = hex(0x7dff9a), moss = hex(0x2f9457), light = night(p, green, vec2(.85, .7));
  vec3 sun = normalize(vec3(.72, -.56, .3));
  vec2 q = (p - vec2(.56, 2.02)) / 1.3;
  float d = length(q);
  if (d > 1.) {
    light += green * .1 * glow(d - 1., .07) * sat(.4 + q.x);
    vec2 at = (p - vec2(.8, .4)) / .12;
    float away = length(at);
    light += step(.9988, hash(floor(p * 260.))) * .3 * step(1., away);
    light += green * .07 * glow(away - 1., .5) * step(1., away);
    if (away > 1.) return light;
    float day = sat(dot(vec3(at, sqrt(1. - away * away)), sun));
    float weather = smoothstep(.35, .7, clouds(vec2(at.x * 1.3, at.y * 4.) + clouds(at * 2., 3), 5));
    return mix(moss * .8, hex(0xd8ffd0), weather) * day * 1.2 + green * .25 * pow(away, 8.) * day;
  }
  vec3 n = vec3(q, sqrt(1. - d * d));
  vec2 map = q * asin(min(d, .9999)) / d * 4.2 + vec2(2.4, 1.2);
  float e = .004, here = craters(map, 4);
  vec2 slope = vec2(craters(map + vec2(e, 0), 4) - here, craters(map + vec2(0, e), 4) - here) / e;
  vec3 bumped = normalize(n - vec3(slope * .8, 0));
  float seas = smoothstep(.4, .62, clouds(map * .8, 5));
  vec3 seen = mix(mix(moss, green, .4), moss * .5, seas) * (.006 + .8 * sat(dot(bumped, sun)));
  return seen * mix(.1, 1., pow(calm(p), 1.6)) + green * .25 * pow(d, 60.) * sat(.2 + q.x);
}
