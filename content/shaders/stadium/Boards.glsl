#pragma cull None
uniform sampler2D boards;

--- pixel
void main() { result = vec4(gl_FrontFacing ? texture(boards, vUv.xy, -.4).rgb * .95 : vec3(.07, .09, .13), 1); }
