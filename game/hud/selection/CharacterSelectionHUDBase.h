#pragma once

#include "engine/core/Component.h"
#include "game/defs/characters/PlayerCharacter.h"
#include "game/hud/selection/TeamCards.h"

#include <string>
#include <vector>

namespace engine
{
class Label;
}

namespace MultiplayerDefs
{
enum class Side : int;
}

// Base of the character selection screens before a round: receives the match's events, counts down, and unloads its
// scene at the end. Must not be inside the elements that it shows and hides.
class CharacterSelectionHUDBase : public engine::Component
{
public:
	// Handlers for messages of the server, for derived classes.
	virtual void CHSChosenBuildReceived(const ChosenBuildToken&) {}
	virtual void CHSShowSelectionReceived(MultiplayerDefs::Side, const std::vector<PlayerDefs::PlayerCharacter>&) {}
	virtual void CHSConfirmationReceived(bool) {}

	static std::string GetRoundName();

	// Derived classes that override these must call the base version.
	void HandleEnabled() override;

	// --- Not called yet ---
	static std::string GetRound();
	static std::string GetRoundNumber();

protected:
	static void DescribeBase(engine::TypeDescription& outType);

	void InitRoundText();
	void InitRoundTimerText();
	void StartCountdown();
	engine::Task ClearImages();

	TeamCards m_TeamCards;

private:
	engine::Ref<engine::Label> m_RoundText;
	engine::Ref<engine::Label> m_RoundTimerText;
	engine::Ref<engine::Label> m_TimeText;
	std::shared_ptr<int> m_TaskID = std::make_shared<int>(0);
};
