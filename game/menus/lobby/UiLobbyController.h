#pragma once

#include "engine/core/Component.h"

#include <string>
#include <vector>

class UiHintDisplayer;
class UiPrelobbyPlayerBox;
struct PrelobbyUser;

namespace engine
{
class Label;
}

// Screen of a party that is searching for a match.
class UiLobbyController final : public engine::Component
{
public:
	void SetData(bool inIsOwner, const std::vector<PrelobbyUser>& inPlayersList, const std::string& inMode);
	void SetMatchMode(const std::string& inMode);
	// Call it when the screen opens.
	void StartCounting();

	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task ShowHints();
	void ShowQueueTime();

	engine::Ref<engine::Label> MatchType;
	engine::Ref<engine::Label> QueueTime;
	std::vector<engine::Ref<UiPrelobbyPlayerBox>> PlayerBoxes;
	engine::Ref<UiHintDisplayer> Hints;
	engine::Ref<engine::Label> EstimatedWait;

	int _timeCounter = 0; // seconds
	float _tick = 0.0f;
	bool _isCounting = false;
	engine::TaskHandle m_HintRotation;
};
