#pragma once

#include "engine/ui/Selectable.h"

#include <string>

namespace engine
{

class Label;

enum class InputKind
{
	Anything,
	Whole,   // integer
	Decimal, // a number
	Password // shown as dots
};

// Single-line text field for text input.
class InputField : public Selectable, public ClickTarget
{
public:
	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	Event<const std::string&> OnValueChanged;
	// Raised when editing ends, by confirming or by leaving the field, as with the back key.
	Event<const std::string&> OnEndEdit;
	// Raised only when the player confirms, after OnEndEdit.
	Event<const std::string&> OnSubmitted;

	const std::string& Text() const { return m_Text; }
	void SetText(std::string inText);
	bool IsReadOnly() const { return m_IsReadOnly; }
	void SetReadOnly(bool inIsReadOnly) { m_IsReadOnly = inIsReadOnly; }
	int CharacterLimit() const { return m_CharacterLimit; }
	bool IsEditing() const { return m_IsWriting; }
	void BeginEditing();
	void EndEditing();
	// For input that was rejected: the player can correct it without a click. Does nothing on phones, whose keyboard
	// would cover the error.
	void ResumeEditing();
	Label* TextLabel() const { return m_Label.Get(); }

	void HandlePointerClick(const PointerEvent& inEvent) override;
	void HandleSubmit() override;
	void HandleDeselected() override;

	static void Describe(TypeDescription& outType);

private:
	bool Accepts(char32_t inCharacter) const;
	void ShowText();

	std::string m_Text;
	bool m_IsReadOnly = false;
	bool m_IsWriting = false;
	bool m_BeginsAtOnce = false;  // editing begins without a click, except on phones
	bool m_HasBegun = false;      // since the field appeared
	bool m_IsBackPressed = false; // back key pressed in the last frame
	double m_WritingSince = 0.0;
	double m_NextRemoval = 0.0;
	int m_CharacterLimit = 0; // 0: unlimited
	InputKind m_Kind = InputKind::Anything;
	Ref<Label> m_Label;
	Ref<SceneObject> m_Placeholder; // visible while the field is empty
	std::vector<UiAction> m_Ended;
};

} // namespace engine
