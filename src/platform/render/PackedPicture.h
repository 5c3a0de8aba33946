#pragma once

#include "platform/render/Picture.h"

// The form in which the build stores pictures, since a window cannot wait for a PNG to be decoded: in several sizes,
// each half of the one before, and in strips that unpack about as fast as memory is copied.
namespace platform {

std::string PackPicture(Picture picture);  // The bytes of a .pixels file.

// At any size. Throws std::runtime_error when the bytes are none.
Picture UnpackPicture(std::string_view file, ivec2 size);

}  // namespace platform
