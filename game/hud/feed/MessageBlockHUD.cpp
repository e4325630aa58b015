#include "game/hud/feed/MessageBlockHUD.h"

#include "engine/core/Fields.h"
#include "engine/core/Time.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiElement.h"
#include "engine/ui/UiManager.h"
#include "engine/ui/UiRect.h"
#include "game/characters/records/PlayerGameData.h"
#include "game/core/scene/NetworkingUtilities.h"
#include "game/core/text/RichText.h"
#include "game/core/text/TextBase.h"
#include "game/defs/match/ColorDefs.h"
#include "game/defs/match/MultiplayerDefs.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/hud/feed/LogLineHUD.h"
#include "game/hud/feed/LogWeaponsHUD.h"
#include "game/hud/status/ElementNamesHUD.h"
#include "game/hud/status/HUDTexts.h"
#include "game/hud/status/ReadingSeconds.h"
#include "game/stats/feed/MessageManager.h"

#include <algorithm>

using MultiplayerDefs::Side;
using WeaponDefs::WeaponID;

namespace
{

const engine::Registration<MessageBlockHUD> MESSAGE_BLOCK_HUD_REGISTRATION("MessageBlockHUD");

constexpr double LINE_SECONDS = 8.0;
constexpr double LOG_SECONDS = 9.0;
constexpr double NOTIFICATION_SECONDS = 6.0;
constexpr double SECONDS_BETWEEN_NOTIFICATIONS = 3.0;
constexpr double HIDING_SECONDS = 1.0;
constexpr float NOTIFICATION_HEIGHT = 83.0f;

std::string HimselfText()
{
	return TextLocalization::TextBase::Get("KilledHimselfMessage");
}

bool IsOwnDeath(const PersonalMessageHolder& inMessage)
{
	return !inMessage.IsNameVictim || inMessage.Name == MessageManager::YOURSELF;
}

// Whether a notification of the player's own death disappears when they respawn. Until then another element shows it in
// more detail; afterwards it would look like a second death.
bool EndsWithRespawn(const PersonalMessageHolder& inMessage)
{
	return IsOwnDeath(inMessage) && inMessage.SecondsOfRespawn > HIDING_SECONDS;
}

double DisplaySeconds(const PersonalMessageHolder& inMessage)
{
	return EndsWithRespawn(inMessage) ? std::min(inMessage.SecondsOfRespawn - HIDING_SECONDS, NOTIFICATION_SECONDS)
	                                  : NOTIFICATION_SECONDS;
}

} // namespace

void MessageBlockHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_LogLines", &MessageBlockHUD::m_LogLines);
	outType.Field("m_LeftName", &MessageBlockHUD::m_LeftName);
	outType.Field("m_RightName", &MessageBlockHUD::m_RightName);
	outType.Field("m_LogWeaponsHud", &MessageBlockHUD::m_LogWeaponsHud);
	outType.Field("m_LeftSprite", &MessageBlockHUD::m_LeftSprite);
	outType.Field("m_RightSprite", &MessageBlockHUD::m_RightSprite);
	outType.Field("m_LeftFrame", &MessageBlockHUD::m_LeftFrame);
	outType.Field("m_RightFrame", &MessageBlockHUD::m_RightFrame);
	outType.Field("m_ExtraTimeBox", &MessageBlockHUD::m_ExtraTimeBox);
	outType.Field("m_HurryUpBox", &MessageBlockHUD::m_HurryUpBox);
	outType.Field("m_HurryUpBoxUiElement", &MessageBlockHUD::m_HurryUpBoxUiElement);
}

// --- Registration ---

void MessageBlockHUD::HandleCreated()
{
	if (m_ExtraTimeBox)
	{
		m_ExtraTimeAnchoredPosition = m_ExtraTimeBox->AnchoredPosition();
	}
	if (m_HurryUpBox)
	{
		m_HurryUpAnchoredPosition = m_HurryUpBox->AnchoredPosition();
	}
	if (m_HurryUpBoxUiElement)
	{
		m_CustomStartAnchoredPosition = m_HurryUpBoxUiElement->StartPosition();
	}
}

engine::Task MessageBlockHUD::Register()
{
	if (!NetworkingUtilities::IsMultiplayerRunning())
	{
		co_return;
	}
	while (!MessageManager::ListenForMessage(this, &MessageBlockHUD::MessageReceived))
	{
		co_await engine::NextFrame();
	}
	MessageManager::ListenForMessage(this, &MessageBlockHUD::SystemMessageReceived);
	MessageManager::ListenForMessage(this, &MessageBlockHUD::PersonalMessageReceived);
}

void MessageBlockHUD::HandleDisabled()
{
	m_LeftName->SetText({});
	m_RequestHolderLeft.CleanUpAndAssign(nullptr);
	m_RequestHolderRight.CleanUpAndAssign(nullptr);
	// The tasks that would have hidden them have ended.
	engine::UiManager::Hide(ElementNamesHUD::Notification, true);
	engine::UiManager::Hide(ElementNamesHUD::Log, true);
	m_ActiveMessages.clear();
	ReorderMessages();
	MoveBoxes(0.0f);
}

void MessageBlockHUD::MessageReceived(MessageType inType, const std::string& inText)
{
	if (inType == MessageType::System)
	{
		AddSystemMessage(RichText::Escape(inText), {}, WeaponID::Error);
	}
	else
	{
		StartTask(ShowTextMessage(inText));
	}
}

// --- All kills ---

void MessageBlockHUD::SystemMessageReceived(const SystemMessageHolder& inMessage)
{
	AddSystemMessage(HUDTexts::Name(inMessage.Source, inMessage.SouceSide),
	                 inMessage.Source == inMessage.Target ? HimselfText()
	                                                      : HUDTexts::Name(inMessage.Target, inMessage.TargetSide),
	                 inMessage.WeaponId);
}

void MessageBlockHUD::AddSystemMessage(std::string inKiller, std::string inVictim, WeaponID inWeapon)
{
	m_LogLines.front()->Holder().Parent()->SetActive(true);
	ElementNamesHUD::ShowInRound(ElementNamesHUD::Log);
	m_ActiveMessages.push_back(
	    std::make_shared<MessageInfo>(MessageInfo{std::move(inKiller), std::move(inVictim), inWeapon}));
	ReorderMessages();
	StartTask(RemoveLater(m_ActiveMessages.back()));
	StartTask(HideLogLater(++m_SystemMessageTaskID));
}

engine::Task MessageBlockHUD::RemoveLater(std::shared_ptr<MessageInfo> inMessage)
{
	co_await ReadingSeconds(LINE_SECONDS);
	std::erase(m_ActiveMessages, inMessage);
	ReorderMessages();
}

engine::Task MessageBlockHUD::HideLogLater(int inTaskID)
{
	co_await ReadingSeconds(LOG_SECONDS);
	if (inTaskID == m_SystemMessageTaskID)
	{
		ElementNamesHUD::Hide(ElementNamesHUD::Log, m_LogLines.front().Get());
	}
}

void MessageBlockHUD::ReorderMessages()
{
	if (m_ActiveMessages.size() > MaxMessages)
	{
		m_ActiveMessages.erase(m_ActiveMessages.begin(), m_ActiveMessages.end() - MaxMessages);
	}
	for (std::size_t i = 0; i < m_LogLines.size(); ++i)
	{
		if (!m_LogLines[i])
		{
			continue; // the scene is being unloaded
		}
		m_LogLines[i]->Reset();
		if (i < m_ActiveMessages.size())
		{
			const MessageInfo& message = *m_ActiveMessages[i];
			m_LogLines[i]->SetLine(message.m_KillerName, message.m_DeadName, message.m_WeaponID);
		}
	}
}

// --- The player's own kills and deaths ---

engine::Task MessageBlockHUD::ShowTextMessage(std::string inText)
{
	m_LeftName->SetText(RichText::Escape(inText) + " WITH A [SHOTGUN]");
	ElementNamesHUD::ShowInRound(ElementNamesHUD::Notification);
	co_await ReadingSeconds(NOTIFICATION_SECONDS);
	ElementNamesHUD::Hide(ElementNamesHUD::Notification, m_LeftName.Get());
	m_LeftName->SetText({});
}

void MessageBlockHUD::PersonalMessageReceived(const PersonalMessageHolder& inMessage)
{
	const double elapsed = engine::Time::Now() - m_TimeStamp;
	if (elapsed <= SECONDS_BETWEEN_NOTIFICATIONS)
	{
		StartTask(RepeatLater(inMessage, SECONDS_BETWEEN_NOTIFICATIONS - elapsed));
		return;
	}
	m_TimeStamp = engine::Time::Now();
	StartTask(ShowPersonalMessage(inMessage, ++m_PersonalMessageTaskID));
}

engine::Task MessageBlockHUD::RepeatLater(PersonalMessageHolder inMessage, double inSeconds)
{
	const bool endsWithReturn = EndsWithRespawn(inMessage);
	co_await engine::Seconds(inSeconds);
	inMessage.SecondsOfRespawn -= static_cast<float>(inSeconds);
	if (!endsWithReturn || EndsWithRespawn(inMessage))
	{
		PersonalMessageReceived(inMessage);
	}
}

engine::Task MessageBlockHUD::ShowPersonalMessage(PersonalMessageHolder inMessage, int inTaskID)
{
	FillNotification(inMessage);
	MoveBoxes(NOTIFICATION_HEIGHT);
	// Players who fight have already read the round's objective. On phones it would be in the same place as the
	// notification.
	engine::UiManager::Hide(ElementNamesHUD::HUDObjective);
	ElementNamesHUD::ShowInRound(ElementNamesHUD::Notification);
	co_await ReadingSeconds(DisplaySeconds(inMessage));
	if (inTaskID != m_PersonalMessageTaskID)
	{
		co_return;
	}
	HideNotification();
	co_await ReadingSeconds(HIDING_SECONDS);
	if (inTaskID == m_PersonalMessageTaskID)
	{
		MoveBoxes(0.0f);
		m_RequestHolderLeft.CleanUpAndAssign(nullptr);
		m_RequestHolderRight.CleanUpAndAssign(nullptr);
	}
}

void MessageBlockHUD::FillNotification(const PersonalMessageHolder& inMessage)
{
	const bool isSuicide = inMessage.Name == MessageManager::YOURSELF;
	m_RightSprite->Holder().SetActive(!isSuicide);
	m_RightFrame->Holder().SetActive(!isSuicide);
	const Party other{isSuicide ? HimselfText() : HUDTexts::Name(inMessage.Name, inMessage.Side), inMessage.Side,
	                  inMessage.SpriteIndex};
	Party self;
	if (const PlayerGameData* player = PlayerGameData::CurrentClient())
	{
		self = {HUDTexts::Name(player->PlayerName(), player->MultiplayerSide()), player->MultiplayerSide(),
		        player->SpriteIndex()};
	}
	const auto show = [this](const Party& inParty, engine::Label& outName, engine::Image& outFrame,
	                         const engine::Ref<engine::RawImage>& inIcon, const SpriteLoader::RequestHolder& inHolder) {
		outName.SetText(inParty.Name);
		outFrame.SetColor(inParty.Side == Side::SideBlue ? ColorDefs::CopBlue : ColorDefs::HeisterRed);
		StartTask(SpriteLoader::LoadNextPlayerIcon(inIcon, inHolder, inParty.Icon));
	};
	show(inMessage.IsNameVictim ? self : other, *m_LeftName, *m_LeftFrame, m_LeftSprite, m_RequestHolderLeft);
	show(inMessage.IsNameVictim ? other : self, *m_RightName, *m_RightFrame, m_RightSprite, m_RequestHolderRight);
	m_LogWeaponsHud->SetWeaponIcon(inMessage.WeaponId);
}

void MessageBlockHUD::HideNotification()
{
	ElementNamesHUD::Hide(ElementNamesHUD::Notification, m_LeftSprite.Get());
	m_LeftName->SetText({});
	m_RightName->SetText({});
}

void MessageBlockHUD::MoveBoxes(float inDown)
{
	if (m_ExtraTimeBox)
	{
		m_ExtraTimeBox->SetAnchoredPosition(m_ExtraTimeAnchoredPosition - engine::Vector2{0.0f, inDown});
	}
	if (m_HurryUpBox)
	{
		m_HurryUpBox->SetAnchoredPosition(m_HurryUpAnchoredPosition - engine::Vector2{0.0f, inDown});
	}
	if (m_HurryUpBoxUiElement)
	{
		m_HurryUpBoxUiElement->SetStartPosition(m_CustomStartAnchoredPosition - engine::Vector3{0.0f, inDown, 0.0f});
	}
}
