#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/maths/Vector.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

struct SelectedLoadoutItem;
struct TokenData;

// 3D preview of an item behind the menu screens. It rotates slowly, bobs, and can be rotated by dragging. An armour is
// shown on a police officer and, unless a build is being edited, also on a heister behind them.
class Menu3DItemsManager final : public engine::Component
{
public:
	using TokenDataPtr = std::shared_ptr<const TokenData>;

	struct SideHolder
	{
		engine::Ref<engine::SceneObject> m_Character;
		engine::Ref<engine::SceneObject> m_Item;
		int m_IsLoading = 0; // ID of the running load, or 0
	};

	// Replaces the shown item. inLoadoutItem is not nullptr while a build is being edited.
	void SetPreviewItem(TokenDataPtr inItem, const SelectedLoadoutItem* inLoadoutItem, int inSkinId,
	                    bool inOverrideScale);
	// Positions are local to the root.
	void ItemPreviewEnter(const engine::Vector3& inFrom, const engine::Vector3& inTo, float inTime);
	void ItemPreviewExit(float inDuration, bool inIsBuildItem, bool inForceDisable);
	// Changes the skin of the shown item.
	void SetSkin(const TokenData& inItem, int inSkinId);
	void ForceLocalScale(float inScale);
	void ForceLocalRotation(float inAngle);

	// --- Dragging; inAngleDeltaY is a fraction of `RotationAngle`, the tilt inAngleDeltaZ is in degrees ---
	void StartDrag();
	void Drag(float inAngleDeltaY, float inAngleDeltaZ, bool inSwapZandXaxis);
	void FinishDrag();
	// Half a turn. With inForceRun, also during another animation.
	void Click(bool inForceRun);

	// --- From the scene ---
	engine::Ref<engine::SceneObject> m_ItemRoot;
	engine::Ref<engine::SceneObject> m_ItemHide;
	engine::Ref<engine::SceneObject> m_ItemShow;
	engine::Ref<engine::SceneObject> BuildItemHide;
	engine::Ref<engine::SceneObject> BuildItemShow;
	engine::Ref<engine::SceneObject> ConfigShow;
	engine::Ref<engine::SceneObject> ZoomShow;
	float RotationAngle = 150.0f;
	bool AllowVerticalDrag = true; // for the current item

	void HandleCreated() override;
	void HandleLateUpdate() override;

	static void Describe(engine::TypeDescription& outType);

private:
	engine::Task LoadPreviewItem(TokenDataPtr inItem, int inId, int inSkin, bool inOverrideScale);
	engine::TaskOf<engine::Ref<engine::SceneObject>> LoadItem(TokenDataPtr inItem, TokenDataPtr inWearer, int inId,
	                                                          int inSkin);
	engine::Task LoadArmoredCharacter(std::shared_ptr<SideHolder> outHolder, TokenDataPtr inArmour,
	                                  TokenDataPtr inWearer, int inId, int inSkin);
	engine::Task ChangeSkin(engine::Ref<engine::SceneObject> outModel, int inSkinId);
	void PositionItem(engine::SceneObject& outModel, const TokenData& inItem, bool inOverrideScale);
	void StopMoving();

	std::shared_ptr<SideHolder> _itemsHolder = std::make_shared<SideHolder>();
	std::shared_ptr<SideHolder> _secondArmorHolder = std::make_shared<SideHolder>(); // the character behind
	std::vector<std::string> _onlyYaxisItems{"Bulldozer"};

	TokenDataPtr _itemToken;
	bool m_IsOfBuild = false;
	int _taskId = 0;
	float _startDragAngle = 0.0f;
	bool isStartFrontSide = true;
	bool _allowDrag = false;
	bool _autoRotating = false;
	bool _levitating = false;
	bool _allowLevitation = true;
	engine::Vector3 _levitationStar;
	float _freq = 1.5f;
	float _magnit = 0.012f;
};

// On the model of a heavy unit: makes the character hold the gun with both hands.
class BulldozerMenuAbilityFixScript final : public engine::Component
{
public:
	void HandleEnabled() override;
};
