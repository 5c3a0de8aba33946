#include "base/Content.h"
#include "platform/audio/AudioSource.h"

#include <SDL_mixer.h>
#include <gmock/gmock.h>

namespace platform {
namespace {

void OpenUnheard(World& world) {
    setenv("SDL_AUDIODRIVER", "dummy", 1);
    const Speakers& speakers = world.Shared<Speakers>();
    world.Shared<Speakers>().Open();
    while (!speakers.IsOpen()) world.Frame(0);
}

// The volumes of all that the mixer plays, in its own steps.
std::vector<int> Sounding() {
    std::vector<int> volumes;
    for (int channel = 0; channel < Mix_AllocateChannels(-1); ++channel)
        if (Mix_Playing(channel)) volumes.push_back(Mix_Volume(channel, -1));
    return volumes;
}

TEST(Audio, OneShotsOverlapAndFollowTheirSource) {
    World world;
    OpenUnheard(world);
    Object& object = world.Root().AddChild("sound");
    AudioSource& source = object.Add<AudioSource>();
    source.SetClip(AudioClip::Find("crowd"));
    source.SetLoops(true);
    source.Play();
    source.Play();
    source.PlayOneShot(AudioClip::Find("ambience"), .5f);
    source.PlayOneShot(AudioClip::Find("ambience"), .25f);
    source.PlayOneShot(AudioClip::Find("../sounds/none"));
    source.SetVolume(.5f);
    EXPECT_THAT(Sounding(), testing::ElementsAre(64, 32, 16));
    source.SetMuted(true);
    EXPECT_THAT(Sounding(), testing::ElementsAre(0, 0, 0));
    EXPECT_TRUE(source.IsPlaying());
    object.SetActive(false);
    EXPECT_THAT(Sounding(), testing::IsEmpty());
}

TEST(Audio, WhatCannotBeReadIsSilent) {
    World world;
    OpenUnheard(world);
    EXPECT_EQ(world.Shared<Speakers>().Play({"a folder", "sounds"}, 1, Speakers::Repeat::ONCE), 0u);
}

TEST(Audio, WhilePausedNothingIsHeardAndLoopsWait) {
    World world;
    Speakers& speakers = world.Shared<Speakers>();
    OpenUnheard(world);
    speakers.SetPaused(true);
    EXPECT_FALSE(speakers.Play(*AudioClip::Find("ui/click"), 1, Speakers::Repeat::ONCE));
    EXPECT_TRUE(speakers.Play(*AudioClip::Find("crowd"), 1, Speakers::Repeat::LOOP));
    EXPECT_EQ(Mix_Paused(-1), Mix_Playing(-1));
    speakers.SetPaused(false);
    EXPECT_EQ(Mix_Paused(-1), 0);
}

TEST(Audio, EveryRecipeGivesASoundThatPlays) {
    World world;
    Speakers& speakers = world.Shared<Speakers>();
    OpenUnheard(world);
    for (const auto& file : ContentFiles("sounds", ".xml")) {
        const auto clip = AudioClip::Find(file.lexically_relative(ContentPath("sounds")).replace_extension().string());
        ASSERT_TRUE(clip) << file;
        const Speakers::Voice voice = speakers.Play(*clip, 1, Speakers::Repeat::LOOP);
        EXPECT_TRUE(speakers.IsPlaying(voice)) << file;
        speakers.Stop(voice);
    }
}

}  // namespace
}  // namespace platform
