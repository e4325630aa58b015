#include "game/menus/profile/UiRankInfo.h"

#include "engine/core/Fields.h"
#include "game/menus/widgets/UiToggle.h"

namespace
{

const engine::Registration<UiRankInfo> RANK_INFO("UiRankInfo");

} // namespace

void UiRankInfo::Describe(engine::TypeDescription& outType)
{
	outType.Field("ToggleGroup", &UiRankInfo::ToggleGroup);
	outType.Field("CompetitiveScreen", &UiRankInfo::CompetitiveScreen);
	outType.Field("CasualScreen", &UiRankInfo::CasualScreen);
	outType.Operation("OpenRankInfo", &UiRankInfo::OpenRankInfo);
}

void UiRankInfo::HandleEnabled()
{
	ToggleGroup->FollowTabs(*this, &UiRankInfo::TabSelected);
}

void UiRankInfo::TabSelected(int inTab)
{
	UiToggle& tab = *ToggleGroup->Tabs().at(static_cast<std::size_t>(inTab));
	tab.SetIsOn(true);
	CompetitiveScreen->SetActive(tab.TabName == "Competitive");
	CasualScreen->SetActive(tab.TabName == "Casual");
}
