// Draws what throws shadows into the map.
#ifdef VERTEX

void main() {
  gl_Position = uViewProjection * ModelMatrix() * vec4(aPosition, 1);
}

#else

void main() {}

#endif
