#include "platform/audio/AudioClip.h"

#include "platform/assets/Assets.h"

namespace platform {

AudioClipRef AudioClip::Find(std::string_view name) {
    if (!IsPlainAssetName(name)) return nullptr;
    const std::string stem(name);
    for (const std::string& path :
         {"sounds/" + stem + ".wav", "sounds/" + stem + ".ogg", "made-sounds/" + stem + ".wav"})
        if (HasAsset(path)) return std::make_shared<AudioClip>(AudioClip{stem, path});
    return nullptr;
}

bool FromText(std::string_view name, AudioClipRef& clip) {
    clip = AudioClip::Find(name);
    return clip || name.empty();
}

}  // namespace platform
