// The picture has eight rows: six that take turns, one for a goal, and the stadium's name, which stays.
#pragma cull None
uniform sampler2D boards;
uniform float crowdTime;
uniform vec2 joy;
VARYING vec2 place;

--- vertex
void main() {
    float row = floor(uv.y * 8.0), shown = mod(row + floor(crowdTime / 20.0), 6.0);
    bool announcesGoal = row < 6.0 && joy.x + joy.y > .5;
    place = vec2(uv.x + (announcesGoal ? fract(crowdTime * .2) : 0.0), uv.y + (row < 6.0 ? (announcesGoal ? 6.0 : shown) - row : 0.0) / 8.0);
    gl_Position = toClip * vec4(position, 1.0);
}

--- pixel
void main() {
    vec3 front = texture(boards, place, -.4).rgb * .95;  // Within a branch its mipmap level would be undefined.
    result = vec4(gl_FrontFacing ? front : vec3(.07, .09, .13), 1);
}
