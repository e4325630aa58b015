/*
 * Fills one podium entry: the texts are set at once, while the icon is loaded by a task.
 * `Describe` lists the three UI references by name for the engine.
 */
#include "game/stats/results/MostValuablePlayerItem.h"

#include "engine/core/Fields.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace
{

const engine::Registration<MostValuablePlayerItem> MOST_VALUABLE_PLAYER_ITEM_REGISTRATION("MostValuablePlayerItem");

} // namespace

void MostValuablePlayerItem::Describe(engine::TypeDescription& outType)
{
	outType.Field("m_PlayerName", &MostValuablePlayerItem::m_PlayerName);
	outType.Field("m_Achievement", &MostValuablePlayerItem::m_Achievement);
	outType.Field("m_Icon", &MostValuablePlayerItem::m_Icon);
}

void MostValuablePlayerItem::SetPlayer(const std::string& inName, const std::string& inAchievement, int inIcon)
{
	m_PlayerName->SetText(inName);
	m_Achievement->SetText(inAchievement);
	// The task is started on the manager, not on this item. `m_RequestHolder` ties the request to
	// the item, which cleans it up when destroyed.
	AssetBundlesManager::Instance().StartTask(SpriteLoader::LoadPlayerIcon(m_Icon, m_RequestHolder, inIcon));
}
