// Stands before every shader. Values that start with "u" come from the renderer, those with "_" from the material.

uniform mat4 uViewProjection;
uniform vec3 uEye;   // where the camera is
uniform vec2 uSize;  // of the picture, in pixels
uniform float uTime;

#ifdef VERTEX

layout(location = 0) in vec3 aPosition;
layout(location = 1) in vec3 aNormal;
layout(location = 2) in vec2 aUv;
layout(location = 3) in vec4 aColor;
layout(location = 4) in uvec4 aBones;
layout(location = 5) in vec4 aWeights;
layout(location = 6) in float aBoldness;
layout(location = 7) in vec2 aPlace;

#ifdef SKINNED
uniform vec4 uBones[192];  // three rows each
#else
uniform mat4 uModel;
#endif

// From the mesh to the world.
mat4 ModelMatrix() {
#ifdef SKINNED
  vec4 x = vec4(0), y = vec4(0), z = vec4(0);
  for (int i = 0; i < 4; ++i) {
    int bone = int(aBones[i]) * 3;
    x += aWeights[i] * uBones[bone];
    y += aWeights[i] * uBones[bone + 1];
    z += aWeights[i] * uBones[bone + 2];
  }
  return transpose(mat4(x, y, z, vec4(0, 0, 0, 1)));
#else
  return uModel;
#endif
}

#else

out vec4 oColor;

uniform vec3 uFogColor;
uniform vec2 uFog;  // where it starts, and what it grows by with each metre

vec3 AddFog(vec3 color, vec3 world) {
#ifdef FOG_LINEAR
  return mix(color, uFogColor, clamp((distance(world, uEye) - uFog.x) * uFog.y, 0.0, 1.0));
#else
  return color;
#endif
}

#ifdef MASKED
uniform vec4 uMask;  // left, bottom, right, top
uniform vec2 uMaskSoftness;
#endif

// How much is seen at a place of the canvas.
float Mask(vec2 place) {
#ifdef MASKED
  vec2 inside = min(place - uMask.xy, uMask.zw - place);
  vec2 shown = clamp(inside / max(uMaskSoftness, vec2(0.0001)), 0.0, 1.0);
  return shown.x * shown.y;
#else
  return 1.0;
#endif
}

// Colours are blended as multiplied by their opacity.
vec4 Blended(vec4 color) {
#ifdef TRANSPARENT
  return vec4(color.rgb * color.a, color.a);
#else
  return vec4(color.rgb, 1.0);
#endif
}

#endif
