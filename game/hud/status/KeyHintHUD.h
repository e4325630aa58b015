#pragma once

#include "engine/core/Component.h"
#include "engine/input/KeyCode.h"
#include "game/settings/controls/ActionControlType.h"

#include <string>

// Writes on the label beside it which key presses an action, or which button of a gamepad.
class KeyHintHUD final : public engine::Component
{
public:
	// Which it is on the device in use; empty when it has none.
	static std::string NameOf(Settings::ActionControlType inAction);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override { ShowKey(); }
	void HandleUpdate() override;

private:
	engine::KeyCode FindKey() const;
	void ShowKey();

	Settings::ActionControlType m_Action{};
	engine::KeyCode m_Key = engine::KeyCode::None; // instead of an action's
	engine::KeyCode m_ShownKey = engine::KeyCode::None;
	bool m_IsForGamepad = false;
};
