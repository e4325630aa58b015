#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine
{
class AudioSource;
}

class MouthAnimator;

// Test tool for lip sync: plays voice lines one after the other.
class LipSyncTester final : public engine::Component
{
public:
	void HandleCreated() override;
	void HandleUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void PlayNext();

	engine::Ref<MouthAnimator> m_Animator;
	std::vector<std::string> m_TestData;
	float m_Pause = 0.5f;
	engine::Ref<engine::AudioSource> m_Source;
	std::size_t m_Current = 0;
	float m_PauseTimer = 0.0f;
};
