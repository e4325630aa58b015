/*
 * Shows the current player's throwable by polling on each update instead of subscribing to
 * changes. The weapon from the previous update is kept, so that the icon is requested only when a
 * different one turns up, while count and colours are refreshed each time.
 */
#include "game/hud/status/ThrowablesHUD.h"

#include "engine/core/EnumNames.h"
#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/characters/records/PlayerData.h"
#include "game/defs/match/GameMode.h"
#include "game/defs/weapons/WeaponID.h"
#include "game/defs/weapons/WeaponItem.h"
#include "game/input/actions/InputLocking.h"
#include "game/input/actions/InputManager.h"

namespace
{

const engine::Registration<ThrowablesHUD> THROWABLES_REGISTRATION("ThrowablesHUD");

constexpr engine::Color SOME_LEFT{1.0f, 1.0f, 1.0f, 1.0f};
constexpr engine::Color NONE_LEFT{1.0f, 0.35f, 0.35f, 1.0f};

} // namespace

void ThrowablesHUD::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_Shown", &ThrowablesHUD::m_Shown);
	outType.Field("m_Sign", &ThrowablesHUD::m_Sign);
	outType.Field("m_CountText", &ThrowablesHUD::m_CountText);
}

void ThrowablesHUD::HandleUpdate()
{
	const PlayerData* player = PlayerData::CurrentClient();
	// Locked in the tutorial.
	const bool isLesson = GameDefs::GameMode::IsTutorial();
	std::shared_ptr<WeaponItem> weapon = player != nullptr && !isLesson ? player->Throwable() : nullptr;
	m_Shown->SetActive(weapon != nullptr);
	if (weapon == nullptr)
	{
		// Forgetting the weapon makes the icon load again when a throwable returns, even if it is
		// the same one.
		m_Weapon = nullptr;
		return;
	}
	if (weapon != m_Weapon)
	{
		m_Weapon = std::move(weapon);
		StartTask(SpriteLoader::LoadThrowableSprite(m_Sign, m_RequestHolder,
		                                            std::string(engine::EnumName(m_Weapon->WeaponID))));
	}
	Show(m_Weapon->RoundsLeft());
}

void ThrowablesHUD::Show(int inCount)
{
	InputSystem::InputManager* input = InputSystem::InputManager::Instance();
	// A missing manager or locking object counts as not locked.
	const bool isLocked =
	    input != nullptr && input->InputLocking() != nullptr && !input->InputLocking()->m_ExplosivesEnabled.Value();
	m_CountText->SetText(std::to_string(inCount));
	m_CountText->SetColor(inCount > 0 ? SOME_LEFT : NONE_LEFT);
	// An empty or locked throwable dims the icon, but only an empty one turns the count red.
	m_Sign->SetAlpha(inCount > 0 && !isLocked ? 1.0f : 0.35f); // heavy units, for example, can't throw
}
