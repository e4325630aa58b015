#pragma once

#include "engine/ui/Selectable.h"

#include <string>

namespace engine
{

class Label;

enum class InputKind
{
	Anything,
	Whole,   // a number without fraction
	Decimal, // a number
	Password // shown as dots
};

// A line that the player writes in.
class InputField : public Selectable, public ClickTarget
{
public:
	void HandleEnabled() override;
	void HandleUpdate() override;
	void HandleDisabled() override;

	Event<const std::string&> OnValueChanged;
	// When the writing ends, by the Enter key or by leaving the field, as the back key does.
	Event<const std::string&> OnEndEdit;
	// By the Enter key alone, after the above.
	Event<const std::string&> OnSubmitted;

	const std::string& Text() const { return m_Text; }
	void SetText(std::string inText);
	bool IsReadOnly() const { return m_IsReadOnly; }
	void SetReadOnly(bool inIsReadOnly) { m_IsReadOnly = inIsReadOnly; }
	int CharacterLimit() const { return m_CharacterLimit; }
	bool IsEditing() const { return m_IsWriting; }
	void BeginEditing();
	void EndEditing();
	// For whoever was refused: he corrects it without a click. On a phone the keyboard would cover what was wrong.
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
	bool m_BeginsAtOnce = false; // where a keyboard is at hand, no click is needed
	bool m_HasBegun = false;     // since it appeared
	bool m_IsLeft = false;       // by the back key, in the last frame
	double m_WritingSince = 0.0;
	double m_NextRemoval = 0.0;
	int m_CharacterLimit = 0; // 0 is none
	InputKind m_Kind = InputKind::Anything;
	Ref<Label> m_Label;
	Ref<SceneObject> m_Placeholder; // seen while it is empty
	std::vector<UiAction> m_Ended;
};

} // namespace engine
