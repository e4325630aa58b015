#pragma once

#include "engine/core/Component.h"
#include "engine/maths/Vector.h"
#include "game/assets/loading/SpriteLoader.h"
#include "game/defs/weapons/WeaponDefs.h"
#include "game/stats/feed/MessageHolders.h"

#include <memory>
#include <string>
#include <vector>

namespace engine
{
class Label;
class UiElement;
class UiRect;
} // namespace engine

class LogLineHUD;
class LogWeaponsHUD;

// Kill feed: the last kills of the match, and a separate notification of the local player's own kills and deaths.
class MessageBlockHUD final : public engine::Component
{
public:
	static constexpr int MaxMessages = 3;

	static void Describe(engine::TypeDescription& outType);
	void HandleCreated() override;
	void HandleEnabled() override { StartTask(Register()); }
	void HandleDisabled() override;

private:
	struct MessageInfo
	{
		std::string m_KillerName; // both names contain rich text tags
		std::string m_DeadName;
		WeaponDefs::WeaponID m_WeaponID;
	};
	// What the notification shows of the killer or the victim.
	struct Party
	{
		std::string Name;
		MultiplayerDefs::Side Side{};
		int Icon = 0;
	};

	// Waits until it can register its message handlers.
	engine::Task Register();

	void MessageReceived(MessageType inType, const std::string& inText);
	void SystemMessageReceived(const SystemMessageHolder& inMessage);
	void PersonalMessageReceived(const PersonalMessageHolder& inMessage);

	void AddSystemMessage(std::string inKiller, std::string inVictim, WeaponDefs::WeaponID inWeapon);
	engine::Task RemoveLater(std::shared_ptr<MessageInfo> inMessage);
	engine::Task HideLogLater(int inTaskID);
	void ReorderMessages();

	engine::Task ShowTextMessage(std::string inText);
	engine::Task RepeatLater(PersonalMessageHolder inMessage, double inSeconds);
	engine::Task ShowPersonalMessage(PersonalMessageHolder inMessage, int inTaskID);
	void FillNotification(const PersonalMessageHolder& inMessage);
	void HideNotification();
	// Moves the boxes of the clock down, to make room for the notification.
	void MoveBoxes(float inDown);

	std::vector<engine::Ref<LogLineHUD>> m_LogLines; // from top to bottom
	engine::Ref<engine::Label> m_LeftName;           // the killer
	engine::Ref<engine::Label> m_RightName;
	engine::Ref<LogWeaponsHUD> m_LogWeaponsHud;
	engine::Ref<engine::RawImage> m_LeftSprite;
	engine::Ref<engine::RawImage> m_RightSprite;
	engine::Ref<engine::Image> m_LeftFrame;
	engine::Ref<engine::Image> m_RightFrame;
	engine::Ref<engine::UiRect> m_ExtraTimeBox; // belongs to the clock; all three are optional
	engine::Ref<engine::UiRect> m_HurryUpBox;
	engine::Ref<engine::UiElement> m_HurryUpBoxUiElement;

	std::vector<std::shared_ptr<MessageInfo>> m_ActiveMessages; // oldest first
	int m_PersonalMessageTaskID = 0;                            // latest notification; older tasks don't hide it
	int m_SystemMessageTaskID = 0;
	double m_TimeStamp = 0.0; // of the last notification
	engine::Vector2 m_ExtraTimeAnchoredPosition;
	engine::Vector2 m_HurryUpAnchoredPosition;
	engine::Vector3 m_CustomStartAnchoredPosition;
	SpriteLoader::RequestHolder m_RequestHolderLeft;
	SpriteLoader::RequestHolder m_RequestHolderRight;
};
