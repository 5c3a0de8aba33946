// Stands among what is baked, but comes and goes.
#define UNBAKED
#include "Baked"
