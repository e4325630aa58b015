#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

namespace engine
{
class Label;
}

// A line with a hint for the screen on which a party waits: simple ones for a beginner, others for whoever has played
// for some hours.
class UiHintDisplayer final : public engine::Component
{
public:
	// To be called again after this many seconds.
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
	std::vector<int> _indexes; // the order of those that are still to come, the next one last
};
