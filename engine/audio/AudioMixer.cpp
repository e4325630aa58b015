#include "engine/audio/AudioMixer.h"

#include "engine/core/DataFile.h"

#include <algorithm>
#include <cmath>

namespace engine
{

namespace
{

// Returns the first group, depth first, that passes the test, or nullptr.
template <class Group, class Test>
Group* Find(Group& inGroup, Test inTest)
{
	if (inTest(inGroup))
	{
		return &inGroup;
	}
	for (auto& group : inGroup.Groups)
	{
		if (Group* found = Find<Group>(group, inTest))
		{
			return found;
		}
	}
	return nullptr;
}

} // namespace

void AudioMixerGroup::Describe(RecordDescription<AudioMixerGroup>& outRecord)
{
	outRecord.Field("Name", &AudioMixerGroup::Name);
	outRecord.Field("Volume", &AudioMixerGroup::Volume);
	outRecord.Field("Parameter", &AudioMixerGroup::Parameter);
	outRecord.Entries("Group", &AudioMixerGroup::Groups);
}

float AudioMixerGroup::Gain() const
{
	const float own = Volume > AudioMixer::SILENCE ? std::pow(10.0f, Volume / 20.0f) : 0.0f;
	return Parent != nullptr ? own * Parent->Gain() : own;
}

std::shared_ptr<AudioMixer> AudioMixer::LoadResource(const std::string& inPath)
{
	const std::optional<std::string> file = Resources::FindFile(inPath, {".mixer"});
	auto mixer = std::make_shared<AudioMixer>();
	if (!file || !DataFile::Read(*file, mixer->m_Master))
	{
		return nullptr;
	}
	Find(mixer->m_Master, [](AudioMixerGroup& inGroup) {
		for (AudioMixerGroup& group : inGroup.Groups)
		{
			group.Parent = &inGroup;
		}
		return false;
	});
	return mixer;
}

std::shared_ptr<AudioMixerGroup> AudioMixer::FindGroup(const std::shared_ptr<AudioMixer>& inMixer,
                                                       std::string_view inName)
{
	AudioMixerGroup* group =
	    inMixer != nullptr
	        ? Find(inMixer->m_Master, [inName](const AudioMixerGroup& inGroup) { return inGroup.Name == inName; })
	        : nullptr;
	return group != nullptr ? std::shared_ptr<AudioMixerGroup>(inMixer, group) : nullptr;
}

bool AudioMixer::SetParameter(std::string_view inName, float inValue)
{
	bool isKnown = false;
	Find(m_Master, [&](AudioMixerGroup& inGroup) {
		if (inGroup.Parameter == inName && !inName.empty())
		{
			inGroup.Volume = inValue;
			isKnown = true;
		}
		return false;
	});
	return isKnown;
}

float AudioMixer::Parameter(std::string_view inName) const
{
	const AudioMixerGroup* group = Find(
	    m_Master, [inName](const AudioMixerGroup& inGroup) { return inGroup.Parameter == inName && !inName.empty(); });
	return group != nullptr ? group->Volume : SILENCE;
}

void ReadValue(const ValueSource& inSource, std::shared_ptr<AudioMixerGroup>& outValue)
{
	const std::string text = inSource.Text();
	const std::size_t colon = std::min(text.find(':'), text.size());
	outValue = nullptr;
	if (!text.empty())
	{
		outValue = AudioMixer::FindGroup(Resources::Load<AudioMixer>(text.substr(0, colon)),
		                                 std::string_view(text).substr(std::min(colon + 1, text.size())));
		if (outValue == nullptr)
		{
			inSource.Fail("there is no mixer group '" + text + "'");
		}
	}
}

} // namespace engine
