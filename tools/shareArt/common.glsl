#version 300 es
precision highp float;
precision highp int;
out vec4 color;

// Places: x goes from 0 at the left to 1 at the right, y from 0 at the top to 1.25 at the bottom.
// Light is added up in linear values and toned at the end, so that bright things glow instead of being cut off.

const float PI = 3.14159265;
const float HEIGHT = 1.25;

float sat(float x) { return clamp(x, 0., 1.); }
mat2 turn(float angle) { return mat2(cos(angle), -sin(angle), sin(angle), cos(angle)); }

float hash(vec2 p) {
  uvec2 q = uvec2(ivec2(floor(p))) * uvec2(1597334673u, 3812015801u);
  uint n = (q.x ^ q.y) * 1597334673u;
  n = (n ^ (n >> 15)) * 2246822519u;
  return float(n ^ (n >> 13)) / 4294967295.;
}

float noise(vec2 p) {
  vec2 i = floor(p), f = fract(p);
  f = f * f * f * (f * (f * 6. - 15.) + 10.);
  return mix(mix(hash(i), hash(i + vec2(1, 0)), f.x), mix(hash(i + vec2(0, 1)), hash(i + 1.), f.x), f.y);
}

float clouds(vec2 p, int octaves) {
  float sum = 0., weight = .5;
  for (int i = 0; i < octaves; i++) {
    sum += weight * noise(p);
    p = turn(.6) * p * 2.03 + 17.;
    weight *= .5;
  }
  return sum;
}

// The height of a ground full of craters, each size smaller and more frequent than the last.
float craters(vec2 p, int sizes) {
  float height = 0., scale = 1.;
  for (int size = 0; size < sizes; size++) {
    vec2 cell = floor(p * scale);
    for (int i = 0; i < 9; i++) {
      vec2 at = cell + vec2(i % 3, i / 3) - 1.;
      vec2 middle = at + .25 + .5 * vec2(hash(at + 31.), hash(at + 57.));
      float radius = .12 + .28 * pow(hash(at + 83.), 2.);
      float x = length(p * scale - middle) / radius;
      float bowl = -.55 * (1. - smoothstep(.2, 1., x)), rim = .3 * exp(-9. * (x - 1.05) * (x - 1.05));
      height += (bowl + rim) * radius / scale * step(.35, hash(at + 11.));
    }
    scale *= 2.1;
    p += 5.3;
  }
  return height;
}

// A colour as people write it, as light.
vec3 hex(int value) {
  return pow(vec3(value >> 16, (value >> 8) & 255, value & 255) / 255., vec3(2.2));
}

// A line of this width around distance 0, softened over `blur`.
float line(float distance, float width, float blur) {
  return 1. - smoothstep(width * .5 - blur * .5, width * .5 + blur * .5, abs(distance));
}

// Light that fades from distance 0 on.
float glow(float distance, float size) {
  float x = max(distance, 0.) / size;
  return exp(-x * .5) / (1. + x * x * 4.);
}

// The dark that all pictures share, with a breath of colour around their light.
vec3 night(vec2 p, vec3 tint, vec2 light) {
  vec2 away = p - light;
  return vec3(.0105, .011, .0125) + tint * (.002 + .032 * exp(-5. * dot(away, away)));
}

// How much of the subject is shown: texts stand at the left and in the middle.
float calm(vec2 p) {
  return smoothstep(.12, .82, p.x * .8 + p.y * .42 - .08);
}

// Where somebody looks who sees the middle of a scene at this place on the picture, from above by this angle.
vec3 look(vec2 p, vec2 middle, float width, float down) {
  vec3 way = normalize(vec3((p.x - middle.x) * width, (middle.y - p.y) * width, 2.));
  way.yz = turn(-down) * way.yz;
  return way;
}

vec3 picture(vec2 p);

PICTURE

void main() {
  vec3 sum = vec3(0);
  for (int i = 0; i < 9; i++) {
    vec2 at = gl_FragCoord.xy + (vec2(i % 3, i / 3) - 1.) / 3.;
    sum += picture(vec2(at.x / 800., HEIGHT - at.y / 800.));
  }
  vec3 light = max(sum / 9., 0.);
  // Film's answer to light: deep shadows, soft highlights.
  light = light * (2.51 * light + .03) / (light * (2.43 * light + .59) + .14);
  vec3 shown = pow(clamp(light, 0., 1.), vec3(1. / 2.2));
  color = vec4(shown, 1);
}
