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
class UiElement;
} // namespace engine

struct PopupData
{
	std::string Title;
	std::string Message;
	std::shared_ptr<engine::Sprite> Icon{};
};

// Dialog with one or more pages, at the root of its template. Plays the animations of its elements in real time, so it
// also works while the game is paused. Destroys itself after closing.
class UiDialog final : public engine::Component
{
public:
	using Action = std::function<void()>;

	// Prefix of its elements' names. Such elements stay open when the screen changes.
	static constexpr const char* ELEMENT_PREFIX = "Popup_";

	// Shows the first page.
	void SetData(std::vector<PopupData> inPages);
	// inContinueCallback runs after each page turn, inSkipCallback on closing. With a single page, the continue button
	// runs both. inCallbacks belong to the extra buttons, one each.
	void SetCallbacks(const Action& inContinueCallback, const Action& inSkipCallback,
	                  const std::vector<Action>& inCallbacks);
	void ShowNext();
	void CloseDialog();

	void RegisterToUiManager();
	void UnregisterFromUiManager();

	// Durations in seconds.
	float GetInAnimationsTimeAndDelay() const;
	float GetInBetweenAnimationsTimeAndDelay() const;
	float GetOutAnimationsTimeAndDelay() const;

	void HandleCreated() override;
	void HandleEnabled() override;
	void HandleDisabled() override;

	static void Describe(engine::TypeDescription& outType);

private:
	void HandleBack();
	void Show();
	void ShowPage(std::size_t inPage);
	engine::Task ShowContent();
	engine::Task TurnPage();
	engine::Task Close();

	engine::Ref<engine::Label> _title;
	engine::Ref<engine::Label> _message;
	engine::Ref<engine::Image> _icon;
	engine::Ref<engine::Button> _skipButton;
	engine::Ref<engine::Button> _continueButton;
	std::vector<engine::Ref<engine::Button>> _extraButtons;
	std::vector<engine::Ref<engine::UiElement>> _animatedInBetween;     // content, changes with each page
	std::vector<engine::Ref<engine::UiElement>> _animatedOnShowAndHide; // frame around the content
	// In seconds; -1 or less uses the durations of the animations.
	float OpeningTime = -1.0f;
	float ClosingTime = -1.0f;
	float InBetweenTime = -1.0f;

	engine::Event<> _continueCallback;
	engine::Event<> _skipCallback;
	std::vector<PopupData> _allData;
	std::size_t _currentIteration = 0; // pages shown so far
	std::string _popupEventName;
	std::string _popupInbetweenEventName;
	bool m_IsBusy = false; // turning a page or closing; ignores presses
};

// Creates dialogs from the templates in data/templates/UI/Dialogs.
class UiDialogManager
{
public:
	using Action = UiDialog::Action;

	static void ShowPopup(const std::string& inTemplate, const std::string& inTitle, const std::string& inMessage,
	                      const Action& inContinueCallback, const Action& inCloseButtonCallback,
	                      const std::vector<Action>& inCallbacks = {});
	// One page per message, all with the same title.
	static void ShowPopup(const std::string& inTemplate, const std::string& inTitle,
	                      const std::vector<std::string>& inMessages, const Action& inContinueCallback,
	                      const Action& inCloseButtonCallback, const std::vector<Action>& inCallbacks = {});
	// As many pages as the longer list; missing titles or messages are empty.
	static void ShowPopup(const std::string& inTemplate, const std::vector<std::string>& inTitles,
	                      const std::vector<std::string>& inMessages, const Action& inContinueCallback,
	                      const Action& inCloseButtonCallback, const std::vector<Action>& inCallbacks = {});

	static void OnPopupClose() { _currentPopup = nullptr; }
	// Destroys all dialogs without calling their callbacks, because the menu that opened them is gone.
	static void DestroyAll();

private:
	static inline engine::Ref<engine::SceneObject> _popupContainer;
	static inline engine::Ref<UiDialog> _currentPopup; // the latest
};
