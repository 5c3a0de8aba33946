#include "platform/scene/Object.h"

int main() {
    platform::World world;
    world.Frame(0);
}
