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

// Mixer group (audio bus). Its volume is combined with that of all groups above it.
struct AudioMixerGroup
{
	std::string Name;
	float Volume = 0.0f;   // in dB
	std::string Parameter; // exposed parameter for its volume; may be empty
	std::vector<AudioMixerGroup> Groups;
	const AudioMixerGroup* Parent = nullptr;

	// Linear gain, including the groups above.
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

	// Finds a group by its exact name; returns nullptr if there is none. The group keeps the mixer alive.
	static std::shared_ptr<AudioMixerGroup> FindGroup(const std::shared_ptr<AudioMixer>& inMixer,
	                                                  std::string_view inName);

	// Sets an exposed parameter, in dB. Returns false if the mixer has no such parameter.
	bool SetParameter(std::string_view inName, float inValue);
	// In dB; SILENCE if there is no such parameter.
	float Parameter(std::string_view inName) const;

private:
	AudioMixerGroup m_Master;
};

// In data files, a group is the mixer's path, a colon and the group's name: "AudioMixer:Effects".
void ReadValue(const ValueSource& inSource, std::shared_ptr<AudioMixerGroup>& outValue);

} // namespace engine
