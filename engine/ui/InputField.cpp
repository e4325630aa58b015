#include "engine/ui/InputField.h"

#include "engine/core/Device.h"
#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/core/Unicode.h"
#include "engine/input/Input.h"
#include "engine/ui/Label.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace engine
{

namespace
{

const Registration<InputField> INPUT_FIELD_REGISTRATION("InputField");

constexpr double BLINK_SECONDS = 0.5;
// Key repeat of a held Backspace, in seconds: delay before the first repetition, then between the next ones.
constexpr double FIRST_REPEAT = 0.4;
constexpr double NEXT_REPEAT = 0.04;

int CountLetters(std::string_view inText)
{
	int count = 0;
	for (; !inText.empty(); ++count)
	{
		DecodeUtf8(inText);
	}
	return count;
}

void RemoveLastLetter(std::string& ioText)
{
	while (!ioText.empty() && (static_cast<unsigned char>(ioText.back()) & 0xC0) == 0x80)
	{
		ioText.pop_back();
	}
	if (!ioText.empty())
	{
		ioText.pop_back();
	}
}

} // namespace

void InputField::HandleEnabled()
{
	Selectable::HandleEnabled();
	m_HasBegun = false;
	ShowText();
}

void InputField::HandleDisabled()
{
	EndEditing();
	Selectable::HandleDisabled();
}

void InputField::SetText(std::string inText)
{
	if (m_Text != inText)
	{
		m_Text = std::move(inText);
		ShowText();
		OnValueChanged(m_Text);
	}
}

bool InputField::Accepts(char32_t inCharacter) const
{
	const bool isDigit = inCharacter >= U'0' && inCharacter <= U'9';
	const bool isSign = inCharacter == U'-' && m_Text.empty();
	const bool isPoint = inCharacter == U'.' && m_Text.find('.') == std::string::npos;
	switch (m_Kind)
	{
	case InputKind::Whole:
		return isDigit || isSign;
	case InputKind::Decimal:
		return isDigit || isSign || isPoint;
	default:
		return inCharacter >= U' ' && inCharacter != 0x7F;
	}
}

void InputField::HandleUpdate()
{
	if (m_BeginsAtOnce && !m_HasBegun && CanInteract() && !Device::IsMobile())
	{
		m_HasBegun = true;
		BeginEditing();
	}
	if (!m_IsWriting)
	{
		return;
	}
	// Ends one frame after the press: until then the text field consumes the back key, so that it only leaves the
	// field.
	if (std::exchange(m_IsBackPressed, Input::WentDown(KeyCode::Escape) || Input::WentDown(GamepadKey(0, 1))))
	{
		EndEditing();
		return;
	}
	std::string text = m_Text;
	int room = m_CharacterLimit > 0 ? m_CharacterLimit - CountLetters(text) : 1 << 20;
	for (std::string_view typed = Input::TypedText(); !typed.empty();)
	{
		const char32_t character = DecodeUtf8(typed);
		if (character == U'\b')
		{
			room += text.empty() ? 0 : 1;
			RemoveLastLetter(text);
		}
		else if (room > 0 && Accepts(character))
		{
			AppendUtf8(text, character);
			--room;
		}
	}
	if (Input::WentDown(KeyCode::Backspace))
	{
		m_NextRemoval = Time::UnscaledNow() + FIRST_REPEAT;
	}
	else if (Input::IsHeld(KeyCode::Backspace) && Time::UnscaledNow() >= m_NextRemoval)
	{
		m_NextRemoval = Time::UnscaledNow() + NEXT_REPEAT;
		RemoveLastLetter(text);
	}
	SetText(std::move(text));
	ShowText();
	// The press that began editing must not end it.
	const bool isDone =
	    Input::WentDown(KeyCode::Return) || Input::WentDown(KeyCode::KeypadEnter) || Input::WentDown(GamepadKey(0, 0));
	if (isDone && Time::UnscaledNow() > m_WritingSince)
	{
		EndEditing();
		OnSubmitted(m_Text);
	}
}

void InputField::ShowText()
{
	if (m_Placeholder)
	{
		m_Placeholder->SetActive(m_Text.empty() && !m_IsWriting);
	}
	if (!m_Label)
	{
		return;
	}
	std::string shown = m_Text;
	if (m_Kind == InputKind::Password)
	{
		shown.clear();
		for (int i = CountLetters(m_Text); i > 0; --i)
		{
			shown += "\u2022";
		}
	}
	const bool hasCaret =
	    m_IsWriting && std::fmod(Time::UnscaledNow() - m_WritingSince, BLINK_SECONDS * 2.0) < BLINK_SECONDS;
	// Input is not parsed as rich text.
	m_Label->SetReadsMarks(false);
	m_Label->SetText(shown + (hasCaret ? "|" : ""));
}

void InputField::BeginEditing()
{
	if (m_IsWriting || m_IsReadOnly || !CanInteract())
	{
		return;
	}
	m_IsWriting = true;
	m_IsBackPressed = false;
	m_WritingSince = Time::UnscaledNow();
	Input::SetTextInputEnabled(true);
	Select();
	ShowText();
}

void InputField::EndEditing()
{
	if (!m_IsWriting)
	{
		return;
	}
	m_IsWriting = false;
	Input::SetTextInputEnabled(false);
	ShowText();
	OnEndEdit(m_Text);
	UiAction::RunAll(m_Ended);
}

void InputField::ResumeEditing()
{
	if (!Device::IsMobile())
	{
		BeginEditing();
	}
}

void InputField::HandlePointerClick(const PointerEvent& inEvent)
{
	if (inEvent.Button == PointerButton::Left)
	{
		BeginEditing();
	}
}

void InputField::HandleSubmit()
{
	BeginEditing();
}

void InputField::HandleDeselected()
{
	EndEditing();
}

void InputField::Describe(TypeDescription& outType)
{
	Selectable::Describe(outType);
	outType.Field("Text", &InputField::m_Text);
	outType.Field("IsReadOnly", &InputField::m_IsReadOnly);
	outType.Field("BeginsAtOnce", &InputField::m_BeginsAtOnce);
	outType.Field("CharacterLimit", &InputField::m_CharacterLimit);
	outType.Field("Kind", &InputField::m_Kind);
	outType.Field("Label", &InputField::m_Label);
	outType.Field("Placeholder", &InputField::m_Placeholder);
	outType.Field("Ended", &InputField::m_Ended);
}

} // namespace engine
