#pragma once

#include <string>
#include <vector>

#include "engine/audio/audio_clip.h"

// Turns a file's bytes into samples. None of these throw; for a broken file they return false and
// the reason.
namespace AudioDecoder {

bool ReadWav(const std::vector<uint8_t>& bytes, AudioSamples& sound, std::string& error);
bool ReadOgg(const std::vector<uint8_t>& bytes, AudioSamples& sound, std::string& error);

}  // namespace AudioDecoder
