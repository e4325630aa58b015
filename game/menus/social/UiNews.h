#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/backend/title/TitleRecords.h"

#include <functional>
#include <string>
#include <vector>

namespace engine
{
class Label;
class RawImage;
class ScrollView;
} // namespace engine

// Button of a news item, with a badge until the player has read it.
class UiNewsButton final : public engine::Component
{
public:
	// inType, in lower case, selects image and label. inOverrideImage replaces the image unless it is empty.
	void SetInfo(int inId, const std::string& inType, std::function<void(int)> inOnSelected,
	             const std::string& inOverrideImage);
	void IsSelected(bool inIsSelected);
	void IsAlreadyViewed(bool inIsViewed);
	void OnClick();

	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Ref<engine::RawImage> Icon;
	engine::Ref<engine::SceneObject> Outline;
	engine::Ref<engine::SceneObject> Notification;
	engine::Ref<engine::Label> Text;
	bool _isSelected = false;
	int _selectableId = 0;
	std::function<void(int)> _onSelected;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// News screen: a column of buttons, and the page of the selected item, from a template for its type.
class UiNewsManager final : public engine::Component
{
public:
	enum class NewsType : int
	{
		Weapon = 0,
		Character = 1,
		Update = 2, // has only a button, no page
		Generic = 3
	};

	void LoadNews();
	// Shows the news badge while there are unread items.
	void CheckNewsNotifications();
	void SelectNews(int inIndex);
	void LoadNewsData(int inIndex);
	void OnButtonClicked(int inIndex);
	void OnTemplateSizeSet(float inSize);

	static void Describe(engine::TypeDescription& outType);

private:
	struct News
	{
		std::string Id;
		std::string Timestamp;
		NewsContent Content;
	};
	// Skips items whose body can't be parsed.
	static std::vector<News> ReadNews();
	engine::Task SetButtonsScroll();

	engine::Template NewsButtonTemplate;
	engine::Template WeaponTemplate;
	engine::Template CharacterTemplate;
	engine::Template GenericTemplate;
	engine::Ref<engine::SceneObject> ButtonsContainer;
	engine::Ref<engine::SceneObject> TemplateContainer;
	engine::Ref<engine::ScrollView> ButtonsScroll;
	engine::Ref<engine::ScrollView> NewsScroll;
	engine::Ref<engine::SceneObject> NewsNotification;
	std::vector<News> m_News;
	std::vector<engine::Ref<UiNewsButton>> _buttonsList; // one per item
};
