#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/fx/audio/HumanAudioHolder.h"

#include <array>

// Limits the voice lines of AI humans: only one speaks at a time, no category is used again too soon, and no clip twice
// in a row.
class SoldierAudioManager final : public Singletons::ComponentSingleton<SoldierAudioManager>
{
public:
	// Returns the clip's length in seconds, or 0 if nothing is played.
	static float PlaySound(HumanAudioHolder::Category inCategory, HumanAudioHolder* inHolder);

	static void Describe(engine::TypeDescription& outType);

private:
	struct AudioInfo
	{
		double m_NextPlayAllowedTimeStamp = 0.0;
		int m_LastSoundIndex = -1;
	};

	float Play(HumanAudioHolder::Category inCategory, HumanAudioHolder& inHolder);
	static int GetUniqueClipIndex(int inCount, int inLastIndex);

	float m_SameCategoryWaitTime = 10.0f;
	std::array<AudioInfo, HumanAudioHolder::CATEGORY_COUNT> m_AudioInfos{};
	double m_GlobalNextPlayAllowedTimeStamp = 0.0;
};
