#pragma once

#include "game/menus/shell/MainMenuManager.h"

#include <cstdint>

namespace engine
{
class InputField;
class Label;
} // namespace engine

// STAND-IN: the main menu. It shows who the player is and what he has, asks for his name once, and starts matches.
class ProvisionalMenu final : public MainMenuManager
{
public:
	void HandleCreated() override;
	void HandleStarted() override;
	void HandleDestroyed() override;

	void StarScreen(std::string_view inName) override;
	void StartNewMatch();
	void ChooseName();

	static void Describe(engine::TypeDescription& outType);

private:
	void ShowGold(std::int64_t inGold);
	void ShowCash(std::int64_t inCash);
	void HandleNameChanged(bool inIsAccepted, int inError);

	engine::Ref<engine::Label> m_Gold;
	engine::Ref<engine::Label> m_Cash;
	engine::Ref<engine::Label> m_Victories;
	engine::Ref<engine::Label> m_NameProblem;
	engine::Ref<engine::InputField> m_NameField;
};
