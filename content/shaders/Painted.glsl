// A model in its own colours, under a warm sun and a blue sky.
--- pixel
void main() {
    vec3 facing = normalize(vNormal);
    vec3 sky = mix(vec3(0.56, 0.55, 0.56), vec3(0.62, 0.68, 0.80), facing.y * 0.5 + 0.5);
    vec3 sun = vec3(0.50, 0.42, 0.28) * max(dot(facing, vec3(-0.53, 0.65, -0.55)), 0.0);
    result = vec4(vColor.rgb * (sky + sun), SOLID);
}
