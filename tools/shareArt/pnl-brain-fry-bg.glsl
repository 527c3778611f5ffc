// A surface that folds into itself and glows in its folds.
float folds(vec2 p) {
  vec2 q = turn(.5) * p * 9.;
  for (int i = 0; i < 4; i++) {
    float n = float(i);
    q += vec2(sin(q.y * 1.15 + n * 1.9), cos(q.x * 1.05 - n * 1.3)) * (.75 - .1 * n);
  }
  return sin(q.x * 2. + sin(q.y * 1.4));
}
vec3 picture(vec2 p) {
  vec3 pink = hex(0xff3d9a), hot = hex(0xffa04d), deep = hex(0x5a24e0), light = night(p, pink, vec2(.9, .95));
  float e = .002, h = folds(p);
  vec2 slope = vec2(folds(p + vec2(e, 0)) - h, folds(p + vec2(0, e)) - h) / e * .045;
  vec3 n = normalize(vec3(-slope, 1));
  float lamp = sat(dot(n, normalize(vec3(.6, -.7, .45))));
  float gloss = pow(sat(dot(reflect(vec3(0, 0, -1), n), normalize(vec3(.5, -.65, .6)))), 40.);
  vec3 body = mix(deep, pink, smoothstep(-.8, .9, h)) * (.02 + .42 * lamp * lamp);
  vec3 seen = body + hot * .9 * exp(-(h + 1.) * 11.) + vec3(1, .8, .85) * .35 * gloss;
  return light + seen * pow(calm(p), 3.2);
}
