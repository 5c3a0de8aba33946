// uv: metres from the aisle's edge, the row, and the light.
#pragma order 1

--- pixel
#include "Coverage"
void main() {
    float aisle = inside(vUv.x - 1.05), stair = stripes(vUv.yy * 2.0, .5).y;
    result = vec4(mix(vec3(.09, .11, .18), vec3(.44, .46, .53), aisle) * (.66 + .34 * stair) * vUv.z, 1);
}
