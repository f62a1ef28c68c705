#pragma once

#include <string>
#include <vector>

#include "engine/audio/audio_clip.h"

// Turns a file's bytes into samples. None of them throws; a broken file answers false and why.
namespace AudioDecoder {

bool ReadWav(const std::vector<uint8_t>& bytes, AudioSamples& sound, std::string& error);
bool ReadOgg(const std::vector<uint8_t>& bytes, AudioSamples& sound, std::string& error);

}  // namespace AudioDecoder
