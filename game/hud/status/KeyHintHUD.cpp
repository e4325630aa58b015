#include "game/hud/status/KeyHintHUD.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"
#include "game/core/text/TextBase.h"
#include "game/input/actions/ControllRemapper.h"
#include "game/settings/controls/Controlls.h"
#include "game/settings/controls/GameControlDescriptor.h"

#include <cctype>

using Settings::Controlls;

namespace
{
const engine::Registration<KeyHintHUD> KEY_HINT_REGISTRATION("KeyHintHUD");

// Returns the label of the key: "1" for Digit1, "Left Shift" for LeftShift. Some keys have translated names.
std::string Caption(engine::KeyCode inKey)
{
	std::string_view name = engine::EnumName(inKey);
	if (const auto text = TextLocalization::TextBase::GetRaw("Key_" + std::string(name)))
	{
		return *text;
	}
	constexpr std::string_view DIGIT = "Digit";
	if (name.starts_with(DIGIT))
	{
		name.remove_prefix(DIGIT.size());
	}
	std::string caption;
	for (const char letter : name)
	{
		if (!caption.empty() && std::isupper(static_cast<unsigned char>(letter)) != 0)
		{
			caption += ' ';
		}
		caption += letter;
	}
	return caption;
}

// Returns the key in the layout of the player's keyboard.
engine::KeyCode KeyOf(Settings::ActionControlType inAction)
{
	const Settings::GameControlDescriptor* control = Controlls::GetControl(inAction);
	return control != nullptr ? engine::Input::KeyInLayout(control->KeyCode2()) : engine::KeyCode::None;
}

} // namespace

void KeyHintHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Action", &KeyHintHUD::m_Action);
	outType.Field("m_Key", &KeyHintHUD::m_Key);
}

void KeyHintHUD::HandleUpdate()
{
	// The player may switch to another device or keyboard layout.
	if (m_IsForGamepad != Controlls::UsesGamepad() || m_ShownKey != FindKey())
	{
		ShowKey();
	}
}

engine::KeyCode KeyHintHUD::FindKey() const
{
	return m_Key != engine::KeyCode::None ? engine::Input::KeyInLayout(m_Key) : KeyOf(m_Action);
}

void KeyHintHUD::ShowKey()
{
	m_IsForGamepad = Controlls::UsesGamepad();
	m_ShownKey = FindKey();
	GetComponent<engine::Label>()->SetText(m_Key != engine::KeyCode::None ? Caption(m_ShownKey) : NameOf(m_Action));
}

std::string KeyHintHUD::NameOf(Settings::ActionControlType inAction)
{
	const Settings::GameControlDescriptor* control = Controlls::GetControl(inAction);
	std::string name;
	// KeyCode1 belongs to gamepads.
	if (control != nullptr && Controlls::UsesGamepad())
	{
		name = ControllRemapper::NameOnGamepad(control->KeyCode1());
		if (name.empty())
		{
			name = ControllRemapper::NameOnGamepad(control->JoyStickAxis1(), control->JoyStickAxisMultiplier1());
		}
	}
	const engine::KeyCode key = KeyOf(inAction);
	return name.empty() && key != engine::KeyCode::None ? Caption(key) : name;
}
