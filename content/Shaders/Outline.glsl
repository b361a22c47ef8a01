// An object swollen by _Width pixels of a picture 1080 pixels high. It fades out beyond _EndDistance metres from
// _PlayerPosition, where these global properties are set.
//! _Color 1 1 1 1
//! _Width 0
//! _EndDistance 0
//! _PlayerPosition 0 0 0 0
#ifdef VERTEX

uniform float _Width;
out vec3 vWorld;

void main() {
  mat4 model = ModelMatrix();
  vec4 world = model * vec4(aPosition, 1);
  vWorld = world.xyz;
  gl_Position = uViewProjection * world;
  vec2 away = (uViewProjection * vec4(mat3(model) * aNormal, 0)).xy * uSize;
  if (dot(away, away) > 0.0) gl_Position.xy += normalize(away) * _Width * uSize.y / 1080.0 * 2.0 / uSize * gl_Position.w;
}

#else

in vec3 vWorld;
uniform vec4 _Color;
uniform float _EndDistance;
uniform vec4 _PlayerPosition;

void main() {
  vec4 color = _Color;
  if (_EndDistance > 0.0) color.a *= 1.0 - smoothstep(0.9, 1.0, distance(vWorld, _PlayerPosition.xyz) / _EndDistance);
  oColor = Blended(color);
}

#endif
