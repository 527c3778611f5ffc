// A full stadium at night, from its upper ring.
vec3 picture(vec2 p) {
  vec3 grass = hex(0x1fae7a), sea = hex(0x2aa7ff), lamp = hex(0xe6f6ff), light = night(p, sea, vec2(.7, .5));
  vec3 way = look(p, vec2(.6, .8), 1.45, .52), from = vec3(0, 5.2, -7.2);
  if (way.y > -.01) return light;
  vec3 at = from + way * (-from.y / way.y);
  vec2 q = turn(-.5) * at.xz;
  float blur = .03;
  vec2 edge = abs(q) - vec2(3.4, 2.2);
  float field = max(edge.x, edge.y);
  vec3 seen;
  if (field < .3) {
    float stripe = mod(floor(q.x * 1.77 + 20.), 2.);
    seen = grass * (.17 + .06 * stripe);
    float paint = max(line(field, .05, blur), line(q.x, .05, blur) * step(field, 0.));
    paint = max(paint, line(length(q) - .62, .05, blur));
    paint = max(paint, smoothstep(.08, .04, length(q)));
    vec2 box = abs(vec2(abs(q.x) - 3.4, q.y)) - vec2(1.05, 1.3), small = abs(vec2(abs(q.x) - 3.4, q.y)) - vec2(.38, .6);
    paint = max(paint, (line(max(box.x, box.y), .05, blur) + line(max(small.x, small.y), .05, blur)) * step(field, 0.));
    seen = mix(seen, lamp * .75, sat(paint) * .8);
    seen *= .5 + .9 * exp(-.1 * dot(q - 1., q - 1.));
  } else {
    float ring = length(max(edge, 0.)) + min(field, 0.);
    float row = floor(ring * 9.), seat = floor(atan(q.y, q.x) * 120.);
    float person = hash(vec2(row, seat));
    float spot = smoothstep(.5, .2, length(vec2(fract(ring * 9.), fract(atan(q.y, q.x) * 120.)) - .5));
    seen = sea * .03 * exp(-ring * .5) + mix(sea, lamp, hash(vec2(seat, row))) * .5 * pow(person, 9.) * spot;
    seen += sea * .8 * line(ring - .35, .05, .03) + sea * .35 * line(ring - 1.6, .03, .03);
    seen *= exp(-ring * .28);
  }
  return light * .6 + seen * mix(.3, 1., calm(p));
}
