#include "ui/figures/FootballerBody.h"

#include "base/Content.h"
#include "base/Files.h"

namespace client {

const FootballerBody& FootballerBody::Get() {
    static const FootballerBody body = [] {
        const std::string description = "figures/footballer.figure";
        auto lines = WordLine::AllOf(description, ReadFile(ContentPath(description)));
        FootballerBody read{Skeleton(lines), {}};
        for (const auto& file : ContentFiles("figures", ".motions"))
            read.motions.Read(file.filename().string(), ReadFile(file));
        return read;
    }();
    return body;
}

}  // namespace client
