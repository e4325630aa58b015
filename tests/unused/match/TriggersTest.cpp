/*
 * Tests two kinds of level scripts on small object trees: one picks a weighted item and switches
 * the objects linked to it, the other passes the activation of a sector on to its receivers. The
 * results are read from active flags and from the messages a receiver has recorded.
 */
#include "engine/audio/AudioClip.h"
#include "engine/core/Scene.h"
#include "unused/match/triggers/Randomizer.h"
#include "unused/match/triggers/SectorComponentMessageSender.h"

#include "tests/game/match/TriggersTest.h"
#include "tests/support/Frames.h"
#include "tests/support/TemplateText.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using engine::SceneObject;
using ::testing::ElementsAre;
using TriggerDefs::Message;

TEST(Randomizer, PicksAnItemByWeightAndTogglesItsObjects)
{
	// Only the middle item has a weight above 0, so the random pick has a single possible result
	// and the test is repeatable.
	SceneObject& corner = *MakeTemplate("Corner", R"(<Object name="Corner">
		<Randomizer><m_Items>
			<Item m_Weight="0"><m_SceneObjectsActivate><Item>Sofa</Item></m_SceneObjectsActivate></Item>
			<Item m_Weight="3">
				<m_SceneObjectsActivate><Item>Desk</Item></m_SceneObjectsActivate>
				<m_SceneObjectsDeactivate><Item>Plant</Item></m_SceneObjectsDeactivate>
			</Item>
			<Item m_Weight="0"/>
		</m_Items></Randomizer>
		<Object name="Sofa"/><Object name="Desk" active="false"/><Object name="Plant"/>
	</Object>)")
	                           .Instantiate();
	Randomizer& randomizer = *corner.GetComponent<Randomizer>();
	EXPECT_EQ(randomizer.GetRadnomIndex(), 1);
	// Picking an item also turns off what the others would show: Sofa starts active and belongs to
	// item 0, yet it must be off afterwards.
	randomizer.ActivateItem(1);
	EXPECT_FALSE(corner.Find("Sofa")->IsActive());
	EXPECT_TRUE(corner.Find("Desk")->IsActive());
	EXPECT_FALSE(corner.Find("Plant")->IsActive());
	// Without items the index is -1, which must not be used to address an item.
	EXPECT_EQ(SceneObject::Create("Empty").AddComponent<Randomizer>().GetRadnomIndex(), -1);
}

TEST(Randomizer, ChangesNothingAtTheStart)
{
	// Either pick would leave a trace: the first item would switch Sofa on, the second would
	// switch Desk off. So the two checks together show that neither was applied, whatever the
	// random choice.
	const SceneObject& level = *MakeTemplate("Level", R"(<Object name="Level"><RandomizerManager/>
		<Object name="Corner">
			<Randomizer><m_Items>
				<Item><m_SceneObjectsActivate><Item>Sofa</Item></m_SceneObjectsActivate></Item>
				<Item><m_SceneObjectsDeactivate><Item>Desk</Item></m_SceneObjectsDeactivate></Item>
			</m_Items></Randomizer>
			<Object name="Sofa" active="false"/><Object name="Desk"/>
		</Object>
	</Object>)")
	                                .Instantiate();
	// One frame gives the manager and the randomizer the chance to act at the start.
	RunFrame();
	EXPECT_FALSE(level.Find("Corner/Sofa")->IsActive());
	EXPECT_TRUE(level.Find("Corner/Desk")->IsActive());
}

TEST(SectorComponentMessageSender, ReceiversAreEnabledAndDisabledWithTheSector)
{
	// The sector starts inactive, so the first SetActive is a real change and nothing has been
	// sent before it.
	SceneObject& room = *MakeTemplate("Room", R"(<Object name="Room">
		<Object name="Lamp"><Receiver/></Object>
		<Object name="Door"><Receiver/></Object>
		<Object name="Sector" active="false"><SectorComponentMessageSender><m_MessageReceivers>
			<Item>../Lamp</Item><Item>../Door</Item>
		</m_MessageReceivers></SectorComponentMessageSender></Object>
	</Object>)")
	                         .Instantiate();
	SceneObject& sector = *room.Find("Sector");
	sector.SetActive(true);
	sector.SetActive(false);
	// One of the two receivers is gone before the last activation. The frame lets the removal
	// finish; the sender then has to pass over the missing door and still reach the lamp.
	room.Find("Door")->Destroy();
	RunFrame();
	sector.SetActive(true);
	EXPECT_THAT(room.Find("Lamp")->GetComponent<Receiver>()->Heard,
	            ElementsAre(Message::Enable, Message::Disable, Message::Enable));
}
