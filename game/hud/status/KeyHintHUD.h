#pragma once

#include "engine/core/Component.h"
#include "engine/input/KeyCode.h"
#include "game/settings/controls/ActionControlType.h"

#include <string>

// Key prompt: shows the key or gamepad button of an action on the label of the same object.
class KeyHintHUD final : public engine::Component
{
public:
	// Returns the key or button on the device in use, or an empty text if there is none.
	static std::string NameOf(Settings::ActionControlType inAction);

	static void Describe(engine::TypeDescription& outType);
	void HandleEnabled() override { ShowKey(); }
	void HandleUpdate() override;

private:
	engine::KeyCode FindKey() const;
	void ShowKey();

	Settings::ActionControlType m_Action{};
	engine::KeyCode m_Key = engine::KeyCode::None; // a fixed key instead of an action's
	engine::KeyCode m_ShownKey = engine::KeyCode::None;
	bool m_IsForGamepad = false;
};
