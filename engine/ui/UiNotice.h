#pragma once

#include "engine/core/Component.h"
#include "engine/core/Event.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace engine
{

class Button;
class Image;
class Label;
class Sprite;

struct NoticeButton
{
	std::string Name;    // of the button's object, such as "Close - Button"
	std::string Label{}; // empty: keeps the template's
	std::function<void()> Action{};
};

// Content of a notice. Empty texts keep those of the template.
struct NoticeRequest
{
	std::string Template;
	float Seconds = -1.0f; // -1: until it is closed
	bool IsQueued = false; // waits for the queued notices before it
	std::string Title{};
	std::string Message{};
	std::shared_ptr<Sprite> Icon{};
	std::vector<NoticeButton> Buttons{};
	std::function<void()> OnHidden{}; // once, however it closes
};

// Popup over all screens, created by UiManager::ShowNotice; modal unless its template says otherwise. Its NamedButtons
// close it after their action; a plain Button only runs its action.
class UiNotice final : public Component
{
public:
	void HandleUpdate() override;
	void HandleDestroyed() override;

	// Plays the hide animation, then destroys the notice.
	void Hide();
	bool IsHiding() const { return m_IsHiding; }
	// Whether the back key closes it.
	bool ClosesOnBack() const { return m_ClosesOnBack; }
	// Whether it is not modal: what is below can be used meanwhile, also by the back key.
	bool IsAside() const { return m_IsAside; }

	static void Describe(TypeDescription& outType);

private:
	friend class UiManager;

	void Fill(const NoticeRequest& inRequest);
	void BindButton(Button& outButton, const NoticeButton* inRequest);
	void NotifyHidden();

	Ref<Label> m_Title;
	Ref<Label> m_Message;
	Ref<Image> m_Icon;
	bool m_ClosesOnBack = true;
	bool m_IsAside = false;
	bool m_IsHiding = false;
	float m_SecondsLeft = -1.0f;
	std::function<void()> m_OnHidden;
};

} // namespace engine
