#pragma cull None
#pragma depth Test
#pragma order 10
uniform sampler2D grain;
VARYING vec3 way;

--- vertex
void main() {
    vec4 far = fromClip * vec4(position.xy, 1, 1);
    way = far.xyz / far.w - eye;
    gl_Position = vec4(position.xy, .99999, 1);
}

--- pixel
void main() {
    vec3 ray = normalize(way);
    float low = 1.0 - smoothstep(-.04, .7, ray.y), cloud = texture(grain, ray.xz / (abs(ray.y) + .15) * vec2(.16, .3)).b;
    vec3 sky = mix(vec3(.08, .16, .38), mix(vec3(.3, .42, .68), vec3(.95, .62, .48), low * low), low);
    result = vec4(mix(sky, mix(vec3(.34, .33, .52), vec3(1, .72, .58), low), smoothstep(.46, .75, cloud) * .8), 1);
}
