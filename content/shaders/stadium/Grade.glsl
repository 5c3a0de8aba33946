// The scene's ColorCorrection. It is applied to vertices, where it costs nothing.
uniform float _Saturation, _Contrast;
vec3 graded(vec3 c) { return (mix(vec3(dot(c, vec3(.3, .59, .11))), c, _Saturation) - .35) * _Contrast + .35; }
