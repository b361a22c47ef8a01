// A picture of the user interface that shines: by the strength it takes on the colour of its glow.
//! _Color 1 1 1 1
//! _GlowColor 1 1 1 1
//! _Strength 0
#ifdef VERTEX

uniform vec4 _MainTex_ST;
out vec2 vUv;
out vec4 vColor;
out vec2 vPlace;

void main() {
  vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
  vColor = aColor;
  vPlace = aPlace;
  gl_Position = uViewProjection * vec4(aPosition, 1);
}

#else

in vec2 vUv;
in vec4 vColor;
in vec2 vPlace;

uniform vec4 _Color;
uniform vec4 _GlowColor;
uniform float _Strength;
uniform sampler2D _MainTex;
uniform float uIsPremultiplied;

void main() {
  vec4 color = texture(_MainTex, vUv);
  if (uIsPremultiplied == 0.0) color.rgb *= color.a;
  vec4 tint = _Color * vColor;
  tint.rgb = mix(tint.rgb, _GlowColor.rgb, clamp(_Strength, 0.0, 1.0) * _GlowColor.a);
  color *= vec4(tint.rgb * tint.a, tint.a);
  oColor = color * Mask(vPlace);
}

#endif
