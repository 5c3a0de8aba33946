// A model of content/models under the floodlights.

--- pixel
void main() { result = vec4(vColor.rgb * (.85 + .4 * dot(normalize(vNormal), vec3(-.5, .7, -.5))), 1); }
