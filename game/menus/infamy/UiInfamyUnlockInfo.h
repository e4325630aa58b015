#pragma once

#include "engine/core/Component.h"
#include "engine/core/Template.h"
#include "game/assets/loading/SpriteLoader.h"

#include <string>
#include <vector>

namespace engine
{
class CanvasGroup;
class Graphic;
class Label;
class Material;
class ScrollView;
class UiRect;
} // namespace engine

// One item of the infamy track.
class UiInfamyItem final : public engine::Component
{
public:
	enum class EInfamyItemState : int
	{
		UNLOCKED = 0,
		UNLOCKING = 1, // is being earned
		NEXT = 2,
		PREVIEW = 3
	};

	void SetInfo(const std::string& inItemId, const std::string& inImageUrl, EInfamyItemState inItemState);
	void HideUnlockPath();
	void DisableAllUnlockLights();

	void HandleCreated() override;
	void HandleDestroyed() override { m_RequestHolder.CleanUpAndAssign(nullptr); }

	static void Describe(engine::TypeDescription& outType);

private:
	EInfamyItemState state = EInfamyItemState::PREVIEW;
	engine::Ref<engine::RawImage> itemImage;
	engine::Ref<engine::Label> itemName;
	engine::Ref<engine::Image> backgroundImage;
	engine::Ref<engine::SceneObject> unlockPath;
	engine::Ref<engine::SceneObject> completedObject;
	std::vector<engine::Ref<engine::Graphic>> unlockLights; // one per point
	std::shared_ptr<engine::Material> greyscaleMaterial;
	SpriteLoader::RequestHolder m_RequestHolder;
};

// The whole infamy track as a scrollable row, which opens at the item that is being earned.
class UiInfamyUnlockInfo final : public engine::Component
{
public:
	void SetInfamyItems();
	void ClearList();
	void CloseInfamyUnlockInfo();

	void HandleEnabled() override;
	void HandleDisabled() override { ClearList(); }

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task RelocateScrollPosition();

	engine::Template itemTemplate;
	engine::Template arrowTemplate;
	engine::Ref<engine::UiRect> itemContainer;
	engine::Ref<engine::ScrollView> scrollRect;
	engine::Ref<engine::CanvasGroup> contentCanvas;
	float m_ItemWidth = 0.0f;
	float m_ArrowWidth = 0.0f;
};
