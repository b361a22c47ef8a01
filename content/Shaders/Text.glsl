// Glyphs from a texture of distances: 0.5 on a glyph's edge, more inside. Widths are parts of that range.
//! _Color 1 1 1 1
//! _OutlineColor 0 0 0 1
//! _OutlineWidth 0
//! _GlowColor 0 0 0 0
//! _GlowWidth 0
#ifdef VERTEX

out vec2 vUv;
out vec4 vColor;
out vec2 vPlace;
out float vBoldness;

void main() {
  vUv = aUv;
  vColor = aColor;
  vPlace = aPlace;
  vBoldness = aBoldness;
  gl_Position = uViewProjection * vec4(aPosition, 1);
}

#else

in vec2 vUv;
in vec4 vColor;
in vec2 vPlace;
in float vBoldness;

uniform vec4 _Color;
uniform vec4 _OutlineColor;
uniform float _OutlineWidth;
uniform vec4 _GlowColor;
uniform float _GlowWidth;
uniform sampler2D _MainTex;

vec4 Layer(vec4 color, float shown) {
  return vec4(color.rgb, 1) * color.a * shown;
}

void main() {
  float field = texture(_MainTex, vUv).a + vBoldness;
  // Half a pixel to both sides of the edge, in distances: these span 12 texels. The field's own change tells less, as it
  // is zero in the middle of thin strokes, which would vanish from small texts.
  vec2 texels = fwidth(vUv) * vec2(textureSize(_MainTex, 0));
  float soft = max(texels.x, texels.y) * 0.6 / 12.0;
  vec4 color = Layer(_Color * vColor, smoothstep(0.5 - soft, 0.5 + soft, field));
  if (_OutlineWidth > 0.0) {
    float edge = 0.5 - _OutlineWidth;
    color += Layer(_OutlineColor * vec4(1, 1, 1, vColor.a), smoothstep(edge - soft, edge + soft, field)) * (1.0 - color.a);
  }
  if (_GlowWidth > 0.0)
    color += Layer(_GlowColor * vec4(1, 1, 1, vColor.a), smoothstep(0.5 - _GlowWidth, 0.5, field)) * (1.0 - color.a);
  oColor = color * Mask(vPlace);
}

#endif
