// Surfaces that lights and shadows fall on.
//! _Color 1 1 1 1
//! _EmissionColor 0 0 0 0
//! _Smoothness 0.2
//! _SpecularColor 1 1 1 1
#ifdef VERTEX

uniform vec4 _MainTex_ST;
out vec3 vWorld;
out vec3 vNormal;
out vec2 vUv;
out vec4 vColor;

void main() {
  mat4 model = ModelMatrix();
  vec4 world = model * vec4(aPosition, 1);
  vWorld = world.xyz;
  // Right for uneven scales, too.
  mat3 turn = mat3(model);
  vNormal = mat3(cross(turn[1], turn[2]), cross(turn[2], turn[0]), cross(turn[0], turn[1])) * aNormal *
            sign(determinant(turn));
  vUv = aUv * _MainTex_ST.xy + _MainTex_ST.zw;
  vColor = aColor;
  gl_Position = uViewProjection * world;
}

#else

in vec3 vWorld;
in vec3 vNormal;
in vec2 vUv;
in vec4 vColor;

uniform vec4 _Color;
uniform vec4 _EmissionColor;
uniform float _Smoothness;
uniform vec4 _SpecularColor;  // what highlights are tinted with
uniform sampler2D _MainTex;

uniform vec3 uAmbient;
uniform int uLightCount;
uniform vec4 uLightPosition[6];  // w: the range, 0 for directions
uniform vec4 uLightColor[6];     // w: what reaches the shade
uniform vec4 uLightCone[6];      // w: cosine of its edge

#ifdef SHADOWS
uniform mat4 uShadowMatrix;
uniform vec4 uShadow;  // whether the first light casts any here, where they end, the size of a pixel: in the map, in metres
uniform sampler2DShadow uShadowMap;

float Shadow(vec3 world, vec3 normal) {
  if (uShadow.x == 0.0) return 1.0;
  // A step off the surface, or it would shade itself.
  vec3 at = (uShadowMatrix * vec4(world + normal * uShadow.w * 1.8, 1)).xyz * 0.5 + 0.5;
  float lit = 0.0;
  for (int x = -1; x <= 1; ++x)
    for (int y = -1; y <= 1; ++y) lit += texture(uShadowMap, vec3(at.xy + vec2(x, y) * uShadow.z, at.z - 0.0003));
  float fade = clamp((distance(world, uEye) / uShadow.y - 0.85) / 0.15, 0.0, 1.0);
  return mix(lit / 9.0, 1.0, fade);
}
#endif

void main() {
  vec4 color = texture(_MainTex, vUv) * _Color * vColor;
  vec3 normal = normalize(gl_FrontFacing ? vNormal : -vNormal);
  vec3 toEye = normalize(uEye - vWorld);
  vec3 light = uAmbient * (0.85 + 0.15 * normal.y);
  vec3 shine = vec3(0);
  for (int i = 0; i < uLightCount; ++i) {
    vec3 way = uLightPosition[i].xyz;
    float strength = 1.0, range = uLightPosition[i].w;
    if (range > 0.0) {
      way -= vWorld;
      float part = length(way) / range;
      way = normalize(way);
      strength = pow(clamp(1.0 - part * part, 0.0, 1.0), 2.0);
      float edge = uLightCone[i].w;
      if (edge > -2.0) strength *= smoothstep(edge, mix(edge, 1.0, 0.2), dot(-way, uLightCone[i].xyz));
    } else {
      // What the ground throws back.
      light += uLightColor[i].rgb * uLightColor[i].w * 0.08 * (1.0 - normal.y);
    }
#ifdef SHADOWS
    if (i == 0) strength *= Shadow(vWorld, normal);
#endif
    float facing = max(dot(normal, way), 0.0) * strength;
    light += uLightColor[i].rgb * facing;
    float gloss = pow(max(dot(normal, normalize(way + toEye)), 0.0), exp2(1.0 + 8.0 * _Smoothness));
    shine += uLightColor[i].rgb * gloss * facing * _Smoothness;
  }
  color.rgb = color.rgb * light + shine * _SpecularColor.rgb * 0.6;
#if defined(FOG_LINEAR) && !defined(SHADOWS)
  // On maps without shadows, the sun shines into rooms, too. With their lamps it would burn out the walls to white.
  const float kGlare = 0.8;
  float brightest = max(max(color.r, color.g), color.b);
  if (brightest > kGlare) color.rgb *= mix(1.0, kGlare, exp((kGlare - brightest) / 0.5)) / brightest;
#endif
  color.rgb += _EmissionColor.rgb;
  color.rgb = AddFog(color.rgb, vWorld);
  oColor = Blended(color);
}

#endif
