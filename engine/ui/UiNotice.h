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
	std::string Name;    // of the button's object in the template, as "Close - Button"
	std::string Label{}; // empty keeps the template's
	std::function<void()> Action{};
};

// What a notice shows. Empty texts leave what the template says.
struct NoticeRequest
{
	std::string Template;
	float Seconds = -1.0f; // -1 stays until it is closed
	bool IsQueued = false; // waits until the queued ones before it are gone
	std::string Title{};
	std::string Message{};
	std::shared_ptr<Sprite> Icon{};
	std::vector<NoticeButton> Buttons{};
	std::function<void()> OnHidden{}; // once, however it closes
};

// A message over all screens. Made by UiManager::ShowNotice. Each of its buttons closes it, after its action.
class UiNotice final : public Component
{
public:
	void HandleUpdate() override;
	void HandleDestroyed() override;

	// Its animation plays, then it is destroyed.
	void Hide();
	bool IsHiding() const { return m_IsHiding; }
	// Whether the back key closes it.
	bool ClosesOnBack() const { return m_ClosesOnBack; }
	// Whether what lies below can be used meanwhile, by the back key as well.
	bool IsAside() const { return m_IsAside; }

	static void Describe(TypeDescription& outType);

private:
	friend class UiManager;

	void Fill(const NoticeRequest& inRequest);
	void BindButton(Button& outButton, const NoticeButton* inRequest);
	void TellHidden();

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
