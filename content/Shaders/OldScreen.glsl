// Lies over a part of the user interface and makes it an old screen: dark lines, one for each tile of the texture's
// scale, and a flickering light in the middle. Textures may give both another shape.
//! _Color 1 1 1 1
//! _SpotColor 1 1 1 0.25
//! _SpotStrength 0
#ifdef VERTEX

uniform vec4 _MainTex_ST;
uniform vec4 _SpotTex_ST;
out vec2 vTile;
out vec2 vSpot;
out vec4 vColor;
out vec2 vPlace;

void main() {
  vTile = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
  vSpot = aUv * _SpotTex_ST.xy + _SpotTex_ST.zw;
  vColor = aColor;
  vPlace = aPlace;
  gl_Position = uViewProjection * vec4(aPosition, 1);
}

#else

in vec2 vTile;
in vec2 vSpot;
in vec4 vColor;
in vec2 vPlace;

uniform vec4 _Color;
uniform vec4 _SpotColor;
uniform float _SpotStrength;
uniform sampler2D _MainTex;
uniform sampler2D _SpotTex;

void main() {
  vec4 line = _Color * vColor * texture(_MainTex, vTile);
  line.a *= 0.5 - 0.5 * cos(6.2831853 * vTile.y);
  float spot = smoothstep(0.5, 0.0, length(vSpot - 0.5)) * texture(_SpotTex, vSpot).a;
  spot *= _SpotStrength * _SpotColor.a * vColor.a;
  vec4 color = vec4(line.rgb * line.a, line.a) * (1.0 - spot) + vec4(_SpotColor.rgb * spot, spot);
  oColor = color * Mask(vPlace);
}

#endif
