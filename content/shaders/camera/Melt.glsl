// Lays the blurred distance of a close-up over the far end of its sharp ground, so that no edge runs across the picture.
// The triangle that would fill the picture lies on the ground instead, one side at the near end of `range`.
#pragma blend Over
#pragma cull None
#pragma order 90
VARYING float blurred;

--- vertex
uniform vec2 range;
void main() {
    const float HALF_WIDTH = 200.0, ABOVE_GROUND = .02;
    vec3 ahead = cross(viewRight, vec3(0, 1, 0));
    blurred = position.y + 1.0;
    vec3 at = eye + ahead * mix(range.x + .2, range.y - .2, blurred) + viewRight * (position.x - 1.0 + blurred * .5) * HALF_WIDTH;
    gl_Position = toClip * vec4(at.x, ABOVE_GROUND, at.z, 1.0);
}

--- pixel
uniform sampler2D picture;
void main() { result = vec4(texture(picture, gl_FragCoord.xy / pictureSize).rgb, 1.0) * min(blurred, 1.0); }
