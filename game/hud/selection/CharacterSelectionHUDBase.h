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

// A screen on which characters are chosen before a round: hears what the match has to say about it, counts the seconds,
// and takes the whole scene away when they are over. It stands outside of the elements that it shows and hides.
class CharacterSelectionHUDBase : public engine::Component
{
public:
	// Their own classes do something with it.
	virtual void CHSChosenBuildReceived(const ChosenBuildToken&) {}
	virtual void CHSShowSelectionReceived(MultiplayerDefs::Side, const std::vector<PlayerDefs::PlayerCharacter>&) {}
	virtual void CHSConfirmationReceived(bool) {}

	static std::string GetRound();
	static std::string GetRoundName();
	static std::string GetRoundNumber();

	// A class that overrides one of these calls it as well.
	void HandleEnabled() override;
	void HandleDisabled() override;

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
