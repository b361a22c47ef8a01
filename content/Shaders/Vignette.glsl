// Tints the picture towards its edges, for damage and the like.
//! _Color 0 0 0 1
//! _Strength 0
#ifdef VERTEX

out vec2 vUv;

void main() {
  vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 4.0 - 1.0;
  vUv = corner * 0.5 + 0.5;
  gl_Position = vec4(corner, 0, 1);
}

#else

in vec2 vUv;
uniform vec4 _Color;
uniform float _Strength;
uniform sampler2D _MainTex;

void main() {
  vec4 color = texture(_MainTex, vUv);
  float edge = smoothstep(0.3, 0.85, length(vUv - 0.5));
  oColor = vec4(mix(color.rgb, _Color.rgb, edge * _Strength * _Color.a), color.a);
}

#endif
