#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine
{
class Label;
}

// Shows hints on the screen on which a party waits: basic ones during the player's first hours in the game, then
// advanced ones.
class UiHintDisplayer final : public engine::Component
{
public:
	// Seconds after which ShowNewHint() has to be called again.
	float HintDuration = 10.0f;
	void ShowNewHint();

	static void Describe(engine::TypeDescription& outType);
	void HandleStarted() override;

private:
	void SortHints();
	engine::Task Fade();

	engine::Ref<engine::Label> Message;
	std::string _level;
	int _maxIndex = 0;
	std::vector<int> _indexes; // random order of the remaining hints, next one last
};
