// A picture in the world, as it is: see WorldSprite.
#pragma blend Over
#pragma cull None
uniform sampler2D picture;
uniform vec4 tint;
VARYING vec2 place;

--- vertex
void main() {
    place = vec2(position.x, 1.0 - position.y);
    gl_Position = toClip * toWorld * vec4(position, 1.0);
}

--- pixel
void main() { result = texture(picture, place) * vec4(tint.rgb * tint.a, tint.a); }
