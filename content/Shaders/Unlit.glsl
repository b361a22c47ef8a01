// Surfaces that show their own colour, whatever the light.
//! _Color 1 1 1 1
#ifdef VERTEX

uniform vec4 _MainTex_ST;
out vec3 vWorld;
out vec2 vUv;
out vec4 vColor;

void main() {
  vec4 world = ModelMatrix() * vec4(aPosition, 1);
  vWorld = world.xyz;
  vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
  vColor = aColor;
  gl_Position = uViewProjection * world;
}

#else

in vec3 vWorld;
in vec2 vUv;
in vec4 vColor;

uniform vec4 _Color;
uniform sampler2D _MainTex;

void main() {
  vec4 color = texture(_MainTex, vUv) * _Color * vColor;
  oColor = Blended(vec4(AddFog(color.rgb, vWorld), color.a));
}

#endif
