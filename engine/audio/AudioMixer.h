#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace engine
{

class ValueSource;
template <class Record>
class RecordDescription;

// A group of a mixer: what plays through it is as loud as the group and all groups above it make it.
struct AudioMixerGroup
{
	std::string Name;
	float Volume = 0.0f;   // in dB
	std::string Parameter; // the exposed parameter that is its volume, or none
	std::vector<AudioMixerGroup> Groups;
	const AudioMixerGroup* Parent = nullptr;

	// The factor for the samples.
	float Gain() const;

	static void Describe(RecordDescription<AudioMixerGroup>& outRecord);
};

// A tree of groups, stored as DATA/PATH.mixer:
//
//     <AudioMixer Name="Master">
//         <Group Name="Music" Parameter="Music"><Group Name="Stinger" Volume="-3"/></Group>
//     </AudioMixer>
class AudioMixer
{
public:
	static constexpr float SILENCE = -80.0f; // dB

	static std::shared_ptr<AudioMixer> LoadResource(const std::string& inPath);

	// By its exact name, or none. The mixer lives as long as one of its groups is held.
	static std::shared_ptr<AudioMixerGroup> FindGroup(const std::shared_ptr<AudioMixer>& inMixer,
	                                                  std::string_view inName);

	// Exposed parameters in dB; false when the mixer has none of that name.
	bool SetParameter(std::string_view inName, float inValue);
	// SILENCE for a missing one.
	float Parameter(std::string_view inName) const;

private:
	AudioMixerGroup m_Master;
};

// In data files a group is the mixer's path, a colon and the group's name: "AudioMixer:Effects".
void ReadValue(const ValueSource& inSource, std::shared_ptr<AudioMixerGroup>& outValue);

} // namespace engine
