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

// One piece of news in the column, marked as long as the player has not read it.
class UiNewsButton final : public engine::Component
{
public:
	// The type in small letters chooses picture and label; another picture may be given.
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

// The news: a column of them, and the selected one told by the template for its kind.
class UiNewsManager final : public engine::Component
{
public:
	enum class NewsType : int
	{
		Weapon = 0,
		Character = 1,
		Update = 2, // is told by its button alone
		Generic = 3
	};

	void LoadNews();
	// Marks the way to the news while there are unread ones.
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
	// Without those whose body makes no sense.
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
	std::vector<engine::Ref<UiNewsButton>> _buttonsList; // one for each
};
