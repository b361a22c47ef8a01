// The sky: a gradient with haze above the horizon, the sun, and clouds that drift.
//! _TopColor 0.22 0.42 0.68 1
//! _BottomColor 0.62 0.74 0.84 1
//! _SunColor 1 0.95 0.8 1
//! _SunDirection 0.4 0.6 0.3 0
//! _SunSize 0.04
//! _CloudColor 1 1 1 1
//! _CloudSpeed 0.01
//! _CloudIntensity 0.5
//! _FogColor 0.7 0.77 0.83 1
//! _FogHeight 0
//! _FogSmoothness 0.25
//! _FogLine 0
//! _FogLineContrast 0
#ifdef VERTEX

uniform mat4 uToWorld;
out vec3 vWay;

void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0;
  vec4 far = uToWorld * vec4(corner, 1, 1);
  vWay = far.xyz / far.w - uEye;
  gl_Position = vec4(corner, 1, 1);
}

#else

in vec3 vWay;

uniform vec4 _TopColor;
uniform vec4 _BottomColor;
uniform vec4 _SunColor;
uniform vec4 _SunDirection;
uniform float _SunSize;
uniform vec4 _CloudColor;
uniform float _CloudSpeed;
uniform float _CloudIntensity;
uniform vec4 _FogColor;
uniform float _FogHeight;
uniform float _FogSmoothness;
uniform float _FogLine;  // lifts the haze
uniform float _FogLineContrast;

float Chance(vec2 cell) {
  return fract(sin(dot(cell, vec2(127.1, 311.7))) * 43758.5453);
}

float Noise(vec2 at) {
  vec2 cell = floor(at), part = fract(at);
  part = part * part * (3.0 - 2.0 * part);
  return mix(mix(Chance(cell), Chance(cell + vec2(1, 0)), part.x),
             mix(Chance(cell + vec2(0, 1)), Chance(cell + vec2(1, 1)), part.x), part.y);
}

void main() {
  vec3 way = normalize(vWay);
  vec3 color = mix(_BottomColor.rgb, _TopColor.rgb, smoothstep(0.0, 0.6, way.y));

  float sun = acos(clamp(dot(way, normalize(_SunDirection.xyz)), -1.0, 1.0)) / max(_SunSize, 0.0001);
  color += _SunColor.rgb * (smoothstep(1.1, 0.9, sun) + 0.15 * exp(-sun * 0.25));

  if (way.y > 0.0) {
    vec2 at = way.xz / (way.y + 0.15) * 1.6 + uTime * _CloudSpeed;
    float cloud = 0.55 * Noise(at) + 0.28 * Noise(at * 2.1 + 7.0) + 0.17 * Noise(at * 4.3 + 3.0);
    cloud = smoothstep(0.5, 0.8, cloud) * _CloudIntensity * smoothstep(0.02, 0.25, way.y);
    color = mix(color, _CloudColor.rgb, clamp(cloud, 0.0, 1.0));
  }

  float height = _FogHeight + _FogLine, softness = max(_FogSmoothness / (1.0 + _FogLineContrast), 0.001);
  color = mix(_FogColor.rgb, color, smoothstep(height, height + softness, way.y));
  oColor = vec4(color, 1);
}

#endif
