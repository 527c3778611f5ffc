// Stacks of gold chips.
const float THICK = .17;
vec4 stack(vec3 p, vec2 at, float count, float seed) {
  float id = clamp(round(p.y / THICK), 0., count - 1.);
  vec2 shift = (vec2(hash(vec2(id, seed)), hash(vec2(seed, id))) - .5) * .07;
  vec3 q = vec3(p.x - at.x - shift.x, p.y - id * THICK, p.z - at.y - shift.y);
  vec2 d = vec2(length(q.xz) - .72, abs(q.y) - THICK * .5 + .008) + .022;
  float distance = length(max(d, 0.)) + min(max(d.x, d.y), 0.) - .022;
  return vec4(distance, atan(q.z, q.x) + hash(vec2(id, seed + 9.)) * 6., length(q.xz), id);
}
vec4 scene(vec3 p) {
  vec4 a = stack(p, vec2(.25, 0), 9., 1.), b = stack(p, vec2(-1.3, -.5), 4., 2.), c = stack(p, vec2(1.75, .9), 14., 3.);
  vec4 nearest = a.x < b.x ? a : b;
  return nearest.x < c.x ? nearest : c;
}
vec3 picture(vec2 p) {
  vec3 gold = hex(0xffad42), light = night(p, gold, vec2(1., .5));
  vec3 way = look(p, vec2(.66, .93), 1.25, .42), from = vec3(0, 3.3, -6.6);
  float far = 3.;
  vec4 hit;
  for (int i = 0; i < 90; i++) {
    hit = scene(from + way * far);
    if (hit.x < .001 || far > 14.) break;
    far += hit.x * .8;
  }
  vec3 at = from + way * far;
  vec3 lamp = normalize(vec3(.75, .8, -.35));
  if (far > 14. || at.y < -THICK * .5) {
    float floorAt = (-THICK * .5 - from.y) / way.y;
    if (floorAt < 0.) return light;
    vec3 ground = from + way * floorAt;
    float shade = sat(scene(ground + vec3(0, .02, 0)).x * .8);
    return light + gold * .035 * shade * exp(-.12 * dot(ground.xz - 1., ground.xz - 1.));
  }
  vec2 e = vec2(.002, 0);
  vec3 n = normalize(vec3(scene(at + e.xyy).x - scene(at - e.xyy).x, scene(at + e.yxy).x - scene(at - e.yxy).x, scene(at + e.yyx).x - scene(at - e.yyx).x));
  float shadow = 1., s = .05;
  for (int i = 0; i < 24; i++) {
    float room = scene(at + lamp * s).x;
    shadow = min(shadow, 8. * room / s);
    s += clamp(room, .04, .3);
  }
  float wedge = smoothstep(.62, .66, abs(fract(hit.y / (2. * PI) * 7.) - .5) * 2.);
  float ring = line(hit.z - .5, .025, .01) * step(.9, n.y);
  vec3 body = mix(hex(0x1c1712), gold, max(hit.z > .58 ? wedge : 0., ring));
  float mirror = pow(sat(dot(reflect(way, n), lamp)), 24.);
  float rim = pow(1. - sat(-dot(n, way)), 3.);
  vec3 seen = body * (.05 + 1.5 * sat(dot(n, lamp)) * sat(shadow)) + gold * (.5 * mirror * sat(shadow) + .12 * rim);
  return light * .5 + seen * mix(.2, 1., calm(p));
}
