// The vertex stage of a shader that fills the picture, behind all else. `place` runs from 0 to 1.
#pragma cull None
VARYING vec2 place;

--- vertex
void main() {
    place = position.xy * 0.5 + 0.5;
    gl_Position = vec4(position.xy, 0.99999, 1.0);
}
