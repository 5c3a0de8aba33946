#pragma once

// Each library has one namespace; those above write the names of the layers that everybody uses without a prefix.
namespace base {}
namespace platform {
using namespace base;
}
namespace tables {
using namespace base;
}
namespace server {
using namespace base;
}
namespace client {
using namespace base;
using namespace platform;
}  // namespace client
