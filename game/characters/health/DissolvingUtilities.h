#pragma once

#include "engine/core/Task.h"
#include "engine/maths/Shapes.h"
#include "engine/render/Material.h"

#include <functional>
#include <memory>
#include <optional>
#include <vector>

namespace engine
{
class Renderer;
class SceneObject;
class Texture;
} // namespace engine

class HumanStatus;

// How dead bodies, dropped weapons and shot-off masks leave the scene, and how a body becomes visible again.
namespace DissolvingUtilities
{

inline constexpr float CUTOFF_MIN = 0.0f;
inline constexpr float CUTOFF_MAX = 0.7f;
inline constexpr float EDGE_WIDTH = 10.0f / 255.0f; // no shader draws such an edge
inline constexpr float SEND_TO_SKY_DELAY = 2.5f;    // seconds

// A renderer below a character. While it dissolves it has copies of its materials.
struct MaterialHolder
{
	engine::Ref<engine::Renderer> m_Renderer;
	std::vector<std::shared_ptr<engine::Material>> m_Materials; // its own, meanwhile
	bool m_IsDissolving = false;
};

// Where a body's hips and head are just now.
struct BodyLength
{
	engine::Vector3 Hips;
	engine::Vector3 Head;
};

// Far out of sight after a while, unless it hangs on something by then, or that death is over: he may live again, or
// have died once more. A soldier gets a fresh ragdoll with it. The tasks may run on any component that lives on.
engine::Task SendToSky(engine::Ref<engine::SceneObject> outObject, engine::Ref<HumanStatus> inStatus,
                       std::function<bool()> inIsOver = nullptr);
// The same for the body of a networked human, by the wall clock; whoever lives again by then comes back.
engine::Task SendToSkyAndReturn(engine::Ref<engine::SceneObject> outObject, engine::Ref<engine::SceneObject> inParent,
                                engine::Ref<HumanStatus> inStatus, std::function<bool()> inIsDead);
engine::Task ReturnFromSky(engine::Ref<engine::SceneObject> outObject, engine::Ref<engine::SceneObject> inParent);

// Whether parts of the surface may vanish, bit by bit.
void SetupMaterial(engine::Material& outMaterial, bool inIsOpaque);
bool IsPBRShader(const engine::Material* inMaterial);
// Everything that draws the body right now, but for its particles and muzzles' fire.
std::vector<MaterialHolder> SetupMaterials(const engine::SceneObject& inRoot);
// Bits of them can vanish from then on, the darkest of the noise first; the edges glow.
void StartDissolving(std::vector<MaterialHolder>& ioHolders, const std::shared_ptr<engine::Texture>& inNoise,
                     const engine::Color& inEdge);
// From whole at 0 to almost nothing at 1. A body with a length goes from its feet on.
void SetDissolved(const std::vector<MaterialHolder>& inHolders, float inShare,
                  const std::optional<BodyLength>& inLength = {});
void SwitchMaterialToOriginal(std::vector<MaterialHolder>& outHolders);

} // namespace DissolvingUtilities
