#pragma once

#include "game/core/scene/ComponentSingleton.h"
#include "game/fx/audio/HumanAudioHolder.h"

#include <array>

// Sees to it that computer-controlled humans neither talk all at once nor repeat themselves.
class SoldierAudioManager final : public Singletons::ComponentSingleton<SoldierAudioManager>
{
public:
	// Seconds of what was begun; 0 when it keeps silent, or when the scene has no manager.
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
