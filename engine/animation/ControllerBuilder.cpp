/*
 * Turns the records of an animator controller into tables that refer to each other by index.
 * ReadValue hands the source to a ControllerBuilder, whose constructor does all the work: it reads
 * the records into plain structs, adds the parameters, then the layers, which look parameters up
 * by hash. A layer takes two passes, one that gives its states their indices and one that resolves
 * transitions, so a transition may name a state that comes later. Motions point into the records,
 * so the controller shares ownership of them.
 */
#include "engine/animation/AnimatorController.h"

#include "engine/core/DataFile.h"
#include "engine/core/Unicode.h"

#include <algorithm>
#include <cstdlib>
#include <functional>
#include <map>

namespace engine
{

namespace
{

// --- File format ---

template <class Value>
struct ParameterData
{
	std::string Name;
	Value Default{};

	static void Describe(RecordDescription<ParameterData>& outRecord)
	{
		outRecord.Field("Name", &ParameterData::Name);
		outRecord.Field("Value", &ParameterData::Default);
	}
};

struct TransitionData : AnimatorTransition
{
	std::string TargetName;
	std::string When;

	static void Describe(RecordDescription<TransitionData>& outRecord)
	{
		outRecord.Field("State", &TransitionData::TargetName);
		outRecord.Field("When", &TransitionData::When);
		outRecord.Field("Exit", &TransitionData::ExitTime);
		outRecord.Field("Duration", &TransitionData::Duration);
		outRecord.Field("Offset", &TransitionData::Offset);
		outRecord.Field("Reenter", &TransitionData::CanReenter);
		outRecord.Field("Interruptible", &TransitionData::IsInterruptible);
		outRecord.Field("Ahead", &TransitionData::IsAhead);
	}
};

struct BlendData
{
	std::string Clip;
	Vector2 At;
	bool Rests = false;

	static void Describe(RecordDescription<BlendData>& outRecord)
	{
		outRecord.Field("Clip", &BlendData::Clip);
		outRecord.Field("At", &BlendData::At);
		outRecord.Field("Rests", &BlendData::Rests);
	}
};

// A state is a clip itself: without Clip or Blends, the motion points at this very object and
// plays its length, curves, events and bones.
struct StateData : AnimationClip
{
	std::string Clip;
	float Speed = 1.0f;
	std::string SpeedBy;
	std::string LengthBy;
	std::string BlendBy;
	std::vector<BlendData> Blends;
	std::vector<TransitionData> Transitions;
	std::vector<details::BehaviourPlan> Behaviours;

	// Length is compared with that of a fresh clip, so a state that spells out the default length
	// counts as having none of its own.
	bool HasContent() const
	{
		return Length != AnimationClip().Length || IsLooping || !Events.empty() || !Curves.empty() || !Bones.empty();
	}

	static void Describe(RecordDescription<StateData>& outRecord)
	{
		outRecord.Field("Name", &StateData::Name);
		outRecord.Field("Clip", &StateData::Clip);
		outRecord.Field("Speed", &StateData::Speed);
		outRecord.Field("SpeedBy", &StateData::SpeedBy);
		outRecord.Field("LengthBy", &StateData::LengthBy);
		outRecord.Field("BlendBy", &StateData::BlendBy);
		outRecord.Entries("Blend", &StateData::Blends);
		outRecord.Entries("To", &StateData::Transitions);
		outRecord.Field("Behaviours", &StateData::Behaviours);
		DescribeContent(outRecord);
	}
};

struct TreeData
{
	std::string Name;
	std::string Start;
	std::vector<StateData> States;
	std::vector<TreeData> Trees;
	std::vector<TransitionData> Transitions;

	// A template because a layer registers the same fields in a description of its own type;
	// pointers to members of TreeData convert to pointers to members of LayerData.
	template <class Record>
	static void DescribeTree(RecordDescription<Record>& outRecord)
	{
		outRecord.Field("Name", &TreeData::Name);
		outRecord.Field("Start", &TreeData::Start);
		outRecord.Entries("State", &TreeData::States);
		outRecord.Entries("Tree", &TreeData::Trees);
		outRecord.Entries("To", &TreeData::Transitions);
	}
	static void Describe(RecordDescription<TreeData>& outRecord) { DescribeTree(outRecord); }
};

struct LayerData : TreeData
{
	float Weight = 1.0f;
	bool IsAdditive = false;

	static void Describe(RecordDescription<LayerData>& outRecord)
	{
		DescribeTree(outRecord);
		outRecord.Field("Weight", &LayerData::Weight);
		outRecord.Field("Additive", &LayerData::IsAdditive);
	}
};

struct ClipsData
{
	std::shared_ptr<AnimationClips> File;

	static void Describe(RecordDescription<ClipsData>& outRecord) { outRecord.Field("File", &ClipsData::File); }
};

struct ControllerData
{
	std::vector<ParameterData<float>> Floats;
	std::vector<ParameterData<int>> Integers;
	std::vector<ParameterData<bool>> Bools;
	std::vector<ParameterData<bool>> Triggers;
	std::vector<ClipsData> Files;
	std::vector<AnimationClip> Clips;
	std::vector<LayerData> Layers;

	static void Describe(RecordDescription<ControllerData>& outRecord)
	{
		outRecord.Entries("Float", &ControllerData::Floats);
		outRecord.Entries("Integer", &ControllerData::Integers);
		outRecord.Entries("Bool", &ControllerData::Bools);
		outRecord.Entries("Trigger", &ControllerData::Triggers);
		outRecord.Entries("Clips", &ControllerData::Files);
		outRecord.Entries("Clip", &ControllerData::Clips);
		outRecord.Entries("Layer", &ControllerData::Layers);
	}
};

} // namespace

// Builds a controller from its file, resolving names to indices.
class ControllerBuilder
{
public:
	ControllerBuilder(const ValueSource& inSource, AnimatorController& outController)
	    : m_Source(inSource), m_Controller(outController), m_Data(std::make_shared<ControllerData>())
	{
		ReadValue(inSource, *m_Data);
		// Motions keep pointers to clips and curve values inside this data. It must live as long
		// as the controller, and its vectors must not change once layers are being added, or those
		// pointers would dangle.
		m_Controller.m_Owned.push_back(m_Data);
		AddParameters();
		for (const LayerData& layer : m_Data->Layers)
		{
			AddLayer(layer);
		}
	}

private:
	// State indices of the current layer by path. The path of a tree leads to its start state.
	using Places = std::map<std::string, int, std::less<>>;

	void AddParameters();
	template <class Value>
	void AddParameters(const std::vector<ParameterData<Value>>& inParameters, AnimatorParameter::Kind inKind);
	int FindParameter(std::string_view inName, const std::string& inUser) const;

	void AddLayer(const LayerData& inData);
	void CollectStates(const TreeData& inTree, const std::string& inPath, AnimatorLayer& outLayer);
	void AddTransitions(const TreeData& inTree, const std::string& inPath,
	                    std::vector<const std::vector<AnimatorTransition>*> inOuter, AnimatorLayer& outLayer);

	AnimatorState MakeState(const StateData& inData, const std::string& inLayer, const std::string& inPath);
	AnimatorMotion MakeMotion(const AnimationClip& inClip, Vector2 inAt);
	const AnimationClip& FindClip(const std::string& inName, const std::string& inUser) const;

	const std::vector<AnimatorTransition>* MakeTransitions(const std::vector<TransitionData>& inData,
	                                                       const std::string& inScope, bool inIsOwn);
	int FindTarget(std::string_view inName, std::string_view inScope) const;
	AnimatorCondition MakeCondition(std::string_view inText, const std::string& inUser) const;

	// An empty scope adds no dot, so a state at the top of a layer has a path like "Idle", and one
	// in a tree "Move.Run".
	static std::string Join(std::string_view inScope, std::string_view inName)
	{
		return inScope.empty() ? std::string(inName) : std::string(inScope) + "." + std::string(inName);
	}

	const ValueSource& m_Source;
	AnimatorController& m_Controller;
	std::shared_ptr<ControllerData> m_Data;
	Places m_Places;
};

// Fixes the parameter indices: floats first, then integers, bools and triggers. The pairs of hash
// and index are sorted because AnimatorController::FindParameter bisects them, so this must finish
// before a layer is added.
void ControllerBuilder::AddParameters()
{
	AddParameters(m_Data->Floats, AnimatorParameter::Kind::Float);
	AddParameters(m_Data->Integers, AnimatorParameter::Kind::Integer);
	AddParameters(m_Data->Bools, AnimatorParameter::Kind::Bool);
	AddParameters(m_Data->Triggers, AnimatorParameter::Kind::Trigger);
	std::vector<std::pair<int, int>>& places = m_Controller.m_ParameterPlaces;
	for (std::size_t i = 0; i < m_Controller.m_Parameters.size(); ++i)
	{
		places.emplace_back(m_Controller.m_Parameters[i].Hash, static_cast<int>(i));
	}
	std::sort(places.begin(), places.end());
	// Sorting put equal hashes side by side. This finds repeated names, but also different names
	// with the same hash, which lookups could not tell apart.
	const auto twin = std::adjacent_find(places.begin(), places.end(),
	                                     [](const auto& inA, const auto& inB) { return inA.first == inB.first; });
	if (twin != places.end())
	{
		m_Source.Fail("duplicate parameter '" + m_Controller.m_Parameters[twin->second].Name + "'");
	}
}

template <class Value>
void ControllerBuilder::AddParameters(const std::vector<ParameterData<Value>>& inParameters,
                                      AnimatorParameter::Kind inKind)
{
	for (const ParameterData<Value>& data : inParameters)
	{
		m_Controller.m_Parameters.push_back(
		    {data.Name, AnimationHash(data.Name), inKind, static_cast<double>(data.Default)});
	}
}

// An empty name stands for an optional parameter that was left out and gives -1 without an error.
// An unknown name fails, and inUser tells where it was used.
int ControllerBuilder::FindParameter(std::string_view inName, const std::string& inUser) const
{
	const int place = inName.empty() ? -1 : m_Controller.FindParameter(AnimationHash(inName));
	if (place < 0 && !inName.empty())
	{
		m_Source.Fail(inUser + ": there is no parameter '" + std::string(inName) + "'");
	}
	return place;
}

void ControllerBuilder::AddLayer(const LayerData& inData)
{
	AnimatorLayer& layer = m_Controller.m_Layers.emplace_back();
	layer.Name = inData.Name;
	layer.Weight = inData.Weight;
	layer.IsAdditive = inData.IsAdditive;
	// Paths don't include the layer, so "Idle" may occur in several layers; entries left from the
	// previous one would clash or give wrong indices.
	m_Places.clear();
	CollectStates(inData, "", layer);
	layer.Start = m_Places.at("");
	AddTransitions(inData, "", {}, layer);
}

// Numbers states depth first, those of a tree before those of its subtrees. With a state Idle and
// a tree Move that holds Walk and Run, Idle gets 0, Move.Walk 1 and Move.Run 2; "Move" is then
// stored as 1 and the empty path, which AddLayer reads, as 0. Subtrees must be done before the
// start is looked up, because the start may itself be a subtree.
void ControllerBuilder::CollectStates(const TreeData& inTree, const std::string& inPath, AnimatorLayer& outLayer)
{
	for (const StateData& state : inTree.States)
	{
		const std::string path = Join(inPath, state.Name);
		if (!m_Places.emplace(path, static_cast<int>(outLayer.States.size())).second)
		{
			m_Source.Fail("duplicate state '" + Join(outLayer.Name, path) + "'");
		}
		outLayer.States.push_back(MakeState(state, outLayer.Name, path));
	}
	for (const TreeData& tree : inTree.Trees)
	{
		CollectStates(tree, Join(inPath, tree.Name), outLayer);
	}
	if (inTree.States.empty() && inTree.Trees.empty())
	{
		m_Source.Fail("'" + Join(outLayer.Name, inPath) + "' has no states");
	}
	const std::string& first = inTree.States.empty() ? inTree.Trees.front().Name : inTree.States.front().Name;
	// Without Start, the first state is taken, or the first subtree if there are no direct states.
	// The emplace fails if the path is taken, as when a state and a tree are both named Move.
	const auto start = m_Places.find(Join(inPath, inTree.Start.empty() ? first : inTree.Start));
	if (start == m_Places.end() || !m_Places.emplace(inPath, start->second).second)
	{
		m_Source.Fail("'" + Join(outLayer.Name, inPath) + "' has no start state '" + inTree.Start +
		              "', or a state has the same name");
	}
}

// Gives each state a list of lists, from the outermost tree's to its own. A tree's list is made
// once and shared by pointer among the states below it. inOuter is a copy, so what one tree
// appends doesn't reach its siblings.
void ControllerBuilder::AddTransitions(const TreeData& inTree, const std::string& inPath,
                                       std::vector<const std::vector<AnimatorTransition>*> inOuter,
                                       AnimatorLayer& outLayer)
{
	if (!inTree.Transitions.empty())
	{
		inOuter.push_back(MakeTransitions(inTree.Transitions, inPath, false));
	}
	for (const StateData& data : inTree.States)
	{
		AnimatorState& state = outLayer.States[m_Places.at(Join(inPath, data.Name))];
		state.Transitions = inOuter;
		if (!data.Transitions.empty())
		{
			state.Transitions.push_back(MakeTransitions(data.Transitions, inPath, true));
		}
	}
	for (const TreeData& tree : inTree.Trees)
	{
		AddTransitions(tree, Join(inPath, tree.Name), inOuter, outLayer);
	}
}

AnimatorState ControllerBuilder::MakeState(const StateData& inData, const std::string& inLayer,
                                           const std::string& inPath)
{
	const std::string fullPath = Join(inLayer, inPath);
	AnimatorState state;
	state.FullPathHash = AnimationHash(fullPath);
	state.PathHash = AnimationHash(inPath);
	state.NameHash = AnimationHash(inData.Name);
	state.Speed = inData.Speed;
	state.SpeedParameter = FindParameter(inData.SpeedBy, fullPath);
	state.LengthParameter = FindParameter(inData.LengthBy, fullPath);
	for (const BlendData& blend : inData.Blends)
	{
		state.Motions.push_back(MakeMotion(FindClip(blend.Clip, fullPath), blend.At));
		state.Motions.back().Rests = blend.Rests;
	}
	// The state's own clip content goes unused once it names other clips, so setting both is an
	// error instead of being ignored.
	if ((!inData.Clip.empty() || !inData.Blends.empty()) && inData.HasContent())
	{
		m_Source.Fail(fullPath + ": a state with clips can't have a length, loop or content of its own");
	}
	if (inData.Blends.size() > AnimatorState::MAX_MOTIONS)
	{
		m_Source.Fail(fullPath + ": too many clips to blend");
	}
	if (!inData.Blends.empty())
	{
		// BlendBy holds one or two names. In "MoveX MoveY" the gap is at 5, which splits off
		// "MoveX" and leaves " MoveY" to be trimmed. With a single name the gap is the size, the
		// rest is empty and BlendY becomes -1.
		const std::size_t gap = std::min(inData.BlendBy.find(' '), inData.BlendBy.size());
		state.BlendX = FindParameter(inData.BlendBy.substr(0, gap), fullPath);
		state.BlendY = FindParameter(Trim(std::string_view(inData.BlendBy).substr(gap)), fullPath);
	}
	else
	{
		inData.Check(m_Source);
		// Both choices are references to objects in the records or clip files, so MakeMotion can
		// store the address. A copy made here would leave it dangling.
		state.Motions.push_back(MakeMotion(inData.Clip.empty() ? inData : FindClip(inData.Clip, fullPath), {}));
	}
	// Both branches leave at least one motion. In a blend, the first clip decides whether the
	// state loops.
	state.IsLooping = state.Motions.front().Clip->IsLooping;
	for (const details::BehaviourPlan& behaviour : inData.Behaviours)
	{
		state.Behaviours.push_back(static_cast<int>(m_Controller.m_Behaviours.size()));
		m_Controller.m_Behaviours.push_back(behaviour);
	}
	return state;
}

// Stores the address of the clip and of its curve values, so inClip must outlive the controller's
// use of it. On the way it collects, without duplicates, the parameters that curves drive and the
// clips in use.
AnimatorMotion ControllerBuilder::MakeMotion(const AnimationClip& inClip, Vector2 inAt)
{
	AnimatorMotion motion{&inClip, inAt, false, {}};
	for (const ClipCurve& curve : inClip.Curves)
	{
		// A clip may be shared by controllers that lack some of its curves' parameters.
		const int place = m_Controller.FindParameter(AnimationHash(curve.Name));
		if (place >= 0)
		{
			motion.Curves.emplace_back(place, &curve.Values);
			std::vector<int>& driven = m_Controller.m_DrivenParameters;
			if (std::find(driven.begin(), driven.end(), place) == driven.end())
			{
				driven.push_back(place);
			}
		}
	}
	std::vector<const AnimationClip*>& clips = m_Controller.m_Clips;
	if (std::find(clips.begin(), clips.end(), &inClip) == clips.end())
	{
		clips.push_back(&inClip);
	}
	return motion;
}

// Searches the controller's own clips first, then the files in order. The first match wins, so an
// own clip hides one of the same name in a file.
const AnimationClip& ControllerBuilder::FindClip(const std::string& inName, const std::string& inUser) const
{
	const auto find = [&](const std::vector<AnimationClip>& inClips) -> const AnimationClip* {
		const auto found = std::find_if(inClips.begin(), inClips.end(),
		                                [&](const AnimationClip& inClip) { return inClip.Name == inName; });
		return found != inClips.end() ? &*found : nullptr;
	};
	const AnimationClip* clip = find(m_Data->Clips);
	for (std::size_t i = 0; i < m_Data->Files.size() && clip == nullptr; ++i)
	{
		const std::shared_ptr<AnimationClips>& file = m_Data->Files[i].File;
		clip = file != nullptr ? find(file->Clips) : nullptr;
	}
	if (clip == nullptr)
	{
		m_Source.Fail(inUser + ": there is no clip '" + inName + "'");
	}
	return *clip;
}

const std::vector<AnimatorTransition>* ControllerBuilder::MakeTransitions(const std::vector<TransitionData>& inData,
                                                                          const std::string& inScope, bool inIsOwn)
{
	auto transitions = std::make_shared<std::vector<AnimatorTransition>>();
	m_Controller.m_Owned.push_back(transitions);
	for (const TransitionData& data : inData)
	{
		AnimatorTransition& transition = transitions->emplace_back(data);
		transition.Target = FindTarget(data.TargetName, inScope);
		// Forced on for a state's own transitions; one that comes from a tree keeps the value from
		// the file.
		transition.CanReenter |= inIsOwn;
		std::string_view left = data.When;
		// Splits at commas: "Speed>0.5, Grounded" gives "Speed>0.5" and, trimmed, "Grounded". A
		// comma at the very end adds nothing, but an empty part before another comma reaches
		// MakeCondition and fails.
		while (!left.empty())
		{
			const std::size_t end = std::min(left.find(','), left.size());
			transition.Conditions.push_back(MakeCondition(Trim(left.substr(0, end)), "To " + data.TargetName));
			left.remove_prefix(std::min(end + 1, left.size()));
		}
	}
	return transitions.get();
}

// Looks in the given scope, then in each enclosing one. From "Move.Ground", the name "Run" is
// tried as "Move.Ground.Run", "Move.Run" and "Run", so the nearest match wins. A tree's name leads
// to its start state.
int ControllerBuilder::FindTarget(std::string_view inName, std::string_view inScope) const
{
	std::string_view scope = inScope;
	auto found = m_Places.find(Join(scope, inName));
	while (found == m_Places.end() && !scope.empty())
	{
		const std::size_t dot = scope.rfind('.');
		scope = scope.substr(0, dot != std::string_view::npos ? dot : 0);
		found = m_Places.find(Join(scope, inName));
	}
	// An empty name would end up matching the empty path, which is the layer's start state, so it
	// is refused explicitly.
	if (found == m_Places.end() || inName.empty())
	{
		m_Source.Fail("there is no state '" + std::string(inName) + "' to go to from '" +
		              Join(m_Controller.m_Layers.back().Name, inScope) + "'");
	}
	return found->second;
}

// Parses "Name", "!Name" or a name, a sign and a number. The search for a sign begins at 1 so that
// a leading "!" is read as negation. Without a sign, the test is against the default Value: IsNot
// for a plain name, Is for a negated one.
AnimatorCondition ControllerBuilder::MakeCondition(std::string_view inText, const std::string& inUser) const
{
	AnimatorCondition condition;
	const std::size_t sign = inText.find_first_of("=!<>", 1);
	if (sign == std::string_view::npos)
	{
		const bool isNegated = inText.starts_with('!');
		condition.Parameter = FindParameter(inText.substr(isNegated ? 1 : 0), inUser);
		condition.Comparison = isNegated ? AnimatorCondition::Test::Is : AnimatorCondition::Test::IsNot;
	}
	else
	{
		static constexpr std::pair<std::string_view, AnimatorCondition::Test> SIGNS[] = {
		    {"=", AnimatorCondition::Test::Is},
		    {"!=", AnimatorCondition::Test::IsNot},
		    {">", AnimatorCondition::Test::IsAbove},
		    {"<", AnimatorCondition::Test::IsBelow},
		};
		const auto known = std::find_if(std::begin(SIGNS), std::end(SIGNS), [&](const auto& inSign) {
			return inText.substr(sign).starts_with(inSign.first);
		});
		// For a "!" without "=" no sign is known; the value then stays empty and the check below
		// fails before known is dereferenced.
		const std::string value(known != std::end(SIGNS) ? Trim(inText.substr(sign + known->first.size())) : "");
		char* end = nullptr;
		condition.Value = std::strtod(value.c_str(), &end);
		// The number must fill the whole rest. In "Speed>=1" the sign is ">" and the value "=1",
		// which is no number, so ">=" is rejected.
		if (value.empty() || *end != '\0')
		{
			m_Source.Fail(inUser + ": '" + std::string(inText) + "' is not a condition");
		}
		condition.Comparison = known->second;
		condition.Parameter = FindParameter(Trim(inText.substr(0, sign)), inUser);
	}
	// Unknown names have failed in FindParameter already, so this catches an empty name, as in a
	// lone "!".
	if (condition.Parameter < 0)
	{
		m_Source.Fail(inUser + ": '" + std::string(inText) + "' is not a condition");
	}
	return condition;
}

// Index 0 is the lowest possible, so the search for the pair of hash and 0 stops at the first
// entry whose hash is not smaller. The hash must then be compared, as that entry may belong to
// another parameter.
int AnimatorController::FindParameter(int inHash) const
{
	const auto found = std::lower_bound(m_ParameterPlaces.begin(), m_ParameterPlaces.end(), std::pair(inHash, 0));
	return found != m_ParameterPlaces.end() && found->first == inHash ? found->second : -1;
}

void ReadValue(const ValueSource& inSource, AnimatorController& outValue)
{
	ControllerBuilder(inSource, outValue);
}

std::shared_ptr<AnimatorController> AnimatorController::LoadResource(const std::string& inPath)
{
	return DataFile::Load<AnimatorController>(inPath, ".animator");
}

} // namespace engine
