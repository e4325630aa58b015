/*
 * Builds small layouts from inline markup and checks what the HUD components write into labels,
 * images and active flags. Each test creates its own layout, calls the component directly and
 * reads the result back by object path. The layouts live in the global scene, so each test clears
 * it at the end.
 */
#include "engine/core/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/characters/health/ObjectStatus.h"
#include "game/stats/records/PlayerMatchStatsHolder.h"
#include "unused/hud/markers/PlayerNameBar.h"
#include "unused/hud/results/RankEmblemControllerHUD.h"
#include "unused/hud/results/TeamTablesHUD.h"

#include "tests/game/hud/LayoutPartsTest.h"
#include "tests/support/Frames.h"

#include <gtest/gtest.h>

using engine::Label;
using engine::SceneObject;

namespace
{

// Both lookups are used without a check, so the path must lead to an object that has a Label.
std::string TextAt(const SceneObject& inLayout, const std::string& inPath)
{
	return inLayout.Find(inPath)->GetComponent<Label>()->Text();
}

} // namespace

TEST(RankEmblemControllerHUDTest, EliteRankShowsPositionInsteadOfDivision)
{
	// The attributes link the component to its parts by object path, so a renamed object must be
	// renamed there too. The five Particles entries are addressed by index.
	SceneObject& layout = BuildLayout(R"(<Object name="Part">
		<RankEmblemControllerHUD RankEmblem="Emblem" RankIcon="Icon" Circle="Ring/Fill" RankCategory="Category" DivisionNumb="Division"
			CircleBg="Ring" EliteElements="Elite" ElitePosition="Elite/Place" PromotionParticle="Up" DemotionParticle="Down">
			<Particles><Item>E0</Item><Item>E1</Item><Item>E2</Item><Item>E3</Item><Item>E4</Item></Particles></RankEmblemControllerHUD>
		<Object name="Emblem"><Image/></Object><Object name="Icon"><Image/></Object>
		<Object name="Ring"><Object name="Fill"><Image Kind="Filled"/></Object></Object>
		<Object name="Category"><Label/></Object><Object name="Division"><Label/></Object>
		<Object name="Elite"><Object name="Place"><Label/></Object></Object><Object name="Up"/><Object name="Down"/>
		<Object name="E0"/><Object name="E1"/><Object name="E2"/><Object name="E3"/><Object name="E4"/></Object>)");
	auto& emblem = *layout.GetComponent<RankEmblemControllerHUD>();
	using State = RankEmblemControllerHUD::RankUpgradeState;
	// The first argument is an index into Particles: 1 switches on E1, the second entry, and
	// leaves E0 off. The 0.4 arrives unchanged as the fill of the circle.
	emblem.SetRank(1, 0.4f, 2, State::Normal);
	EXPECT_TRUE(layout.Find("Division")->IsActive());
	EXPECT_TRUE(layout.Find("E1")->IsActive());
	EXPECT_FALSE(layout.Find("E0")->IsActive());
	EXPECT_FLOAT_EQ(layout.Find("Ring/Fill")->GetComponent<engine::Image>()->FillAmount(), 0.4f);
	EXPECT_NE(layout.Find("Emblem")->GetComponent<engine::Image>()->Sprite(), nullptr);
	// Index 4, the last entry, is the elite case. It hides the division and the whole ring, and
	// the place is shown instead, which SetRank does not receive: UpdateElitePosition has to
	// supply the 17.
	emblem.SetRank(4, 1.0f, 0, State::Promotion);
	emblem.UpdateElitePosition(17);
	EXPECT_FALSE(layout.Find("Division")->IsActive());
	EXPECT_FALSE(layout.Find("Ring")->IsActive());
	EXPECT_TRUE(layout.Find("Up")->IsActive());
	EXPECT_EQ(TextAt(layout, "Elite/Place"), "17");
	engine::Scenes::Clear();
}

TEST(TeamHUDTest, ShowsItsSideAndClearsItsTable)
{
	// The labels start with 9 and Ada so that a reset can be told from a label that was never
	// touched.
	SceneObject& layout = BuildLayout(R"(<Object name="Part">
		<TeamHUD m_TotalScore="Score" m_HeisterIcon="Mask" m_CopIcon="Badge" m_CategoryText="Side" m_TotalText="Total" m_TotalKills="Kills" m_TotalDeaths="Deaths">
			<m_Names><Item>Name</Item></m_Names></TeamHUD>
		<Object name="Mask"/><Object name="Badge"/><Object name="Side"><Label/></Object><Object name="Total"><Label/></Object>
		<Object name="Score"><Label Text="9"/></Object><Object name="Kills"><Label Text="9"/></Object><Object name="Deaths"><Label Text="9"/></Object>
		<Object name="Name"><Label Text="Ada"/></Object></Object>)");
	auto& table = *layout.GetComponent<TeamHUD>();
	// Choosing the side sets the caption and also hides the icon of the other side.
	table.SetCop();
	EXPECT_EQ(TextAt(layout, "Side"), "ENFORCERS");
	EXPECT_FALSE(layout.Find("Mask")->IsActive());
	// Empty statistics clear the name to an empty text and set the three totals to 0, so the
	// joined string is 000. A remaining name or an old 9 would show up in it.
	table.SetStats({});
	EXPECT_EQ(TextAt(layout, "Name") + TextAt(layout, "Score") + TextAt(layout, "Kills") + TextAt(layout, "Deaths"),
	          "000");
	engine::Scenes::Clear();
}

TEST(TeamFinalHUDTest, TotalsOfBothRoundsHaveTheirOwnColor)
{
	SceneObject& layout = BuildLayout(R"(<Object name="Part">
		<TeamFinalHUD m_TotalScore="Score" m_TotalScoreRoundOne="One" m_TotalScoreRoundTwo="Two"><m_Names><Item>Name</Item></m_Names></TeamFinalHUD>
		<Object name="Score"><Label Text="9"/></Object><Object name="One"><Label Text="4"/></Object><Object name="Two"><Label Text="5"/></Object>
		<Object name="Name"><Label Text="Ada"/></Object></Object>)");
	auto& table = *layout.GetComponent<TeamFinalHUD>();
	// The two colors differ so that a mix-up of the two rounds would be noticed.
	constexpr engine::Color RED{1.0f, 0.0f, 0.0f, 1.0f};
	constexpr engine::Color BLUE{0.0f, 0.0f, 1.0f, 1.0f};
	table.SetTotalScoreRoundOneColor(RED);
	table.SetTotalScoreRoundTwoColor(BLUE);
	EXPECT_EQ(layout.Find("One")->GetComponent<Label>()->Color(), RED);
	EXPECT_EQ(layout.Find("Two")->GetComponent<Label>()->Color(), BLUE);
	// As the name becomes empty and the total and both rounds become 0, three zeros remain.
	table.SetStats({});
	EXPECT_EQ(TextAt(layout, "Name") + TextAt(layout, "Score") + TextAt(layout, "One") + TextAt(layout, "Two"), "000");
	engine::Scenes::Clear();
}

TEST(PlayerNameBarTest, NameFacesTheCameraAndHidesOnDeath)
{
	// The body stands at the origin with a capsule 1.8 high, and the camera is at 5 3 0, to the
	// side and above. This makes both the height of the name and its direction easy to work out by
	// hand.
	SceneObject& layout = BuildLayout(R"(<Object name="Part">
		<Object name="Cameras"><CameraProfileManager/></Object>
		<Object name="Eye" position="5 3 0"><Camera/><CameraIdentification/></Object>
		<Object name="Body"><CapsuleCollider Height="1.8"/><ObjectStatusWrapper m_HP="100" m_SP="0"/>
			<Object name="Name"><Label/><PlayerNameBar m_MeshRenderer="."/></Object></Object></Object>)");
	SceneObject& name = *layout.Find("Body/Name");
	name.GetComponent<Ui::GameHud::PlayerNameBar>()->SetName("Ada", engine::Color());
	RunFrame();
	EXPECT_EQ(TextAt(layout, "Body/Name"), "Ada");
	// The name sits at the top of the capsule, although the layout gives it no position of its
	// own.
	EXPECT_EQ(name.Position(), engine::Vector3(0.0f, 1.8f, 0.0f));
	// Forward points away from the camera and stays level. The full direction from the camera
	// would be (-5, -1.2, 0), which tilts down by far more than the tolerance allows, so the
	// height difference must be left out.
	EXPECT_LT(engine::Distance(name.Forward(), {-1.0f, 0.0f, 0.0f}), 0.001f);
	const Label& text = *name.GetComponent<Label>();
	EXPECT_TRUE(text.IsEnabled());
	layout.Find("Body")->GetComponent<ObjectStatus>()->ForceDeath(-1.0f, DestructionDefs::DamageType::Script, nullptr);
	// The label reacts in the next frame. Only the Label component is switched off, which is why
	// IsEnabled is checked here and not the active flag of the object.
	RunFrame();
	EXPECT_FALSE(text.IsEnabled());
	engine::Scenes::Clear();
}
