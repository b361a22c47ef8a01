// Particles, lines and trails. ROUND makes soft discs of particles without a texture; _Glow 1 adds the colour to what
// lies behind instead of covering it.
//! _Color 1 1 1 1
//! _Glow 0
#ifdef VERTEX

out vec3 vWorld;
out vec2 vUv;
out vec4 vColor;

void main() {
  vec4 world = ModelMatrix() * vec4(aPosition, 1);
  vWorld = world.xyz;
  vUv = aUv;
  vColor = aColor;
  gl_Position = uViewProjection * world;
}

#else

in vec3 vWorld;
in vec2 vUv;
in vec4 vColor;

uniform vec4 _Color;
uniform float _Glow;
uniform sampler2D _MainTex;

void main() {
  vec4 color = texture(_MainTex, vUv) * _Color * vColor;
#ifdef ROUND
  color.a *= smoothstep(1.0, 0.2, length(vUv * 2.0 - 1.0));
#endif
  oColor = Blended(vec4(AddFog(color.rgb, vWorld), color.a));
  oColor.a *= 1.0 - _Glow;
}

#endif
