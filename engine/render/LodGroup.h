#pragma once

#include "engine/core/Component.h"

#include <vector>

namespace engine
{

class Camera;
class Renderer;

// Level of detail (LOD): shows one of several sets of renderers, depending on the object's height in the image.
class LodGroup final : public Component
{
public:
	struct Level
	{
		// Minimum height of the object for this level, as a fraction of the image height.
		float Height = 0.0f;
		std::vector<Ref<Renderer>> Renderers;

		template <class Record>
		static void Describe(Record& outRecord)
		{
			outRecord.Field("Height", &Level::Height);
			outRecord.Field("Renderers", &Level::Renderers);
		}
	};

	void HandleEnabled() override;
	void HandleDisabled() override;

	const std::vector<Level>& Levels() const { return m_Levels; }
	void SetLevels(std::vector<Level> inLevels) { m_Levels = std::move(inLevels); }
	// Height of the object, from which the level is chosen, in metres.
	float Size() const { return m_Size; }
	void SetSize(float inSize) { m_Size = inSize; }

	// The finest level that is used anywhere; 0 allows all.
	static int MaximumLevel();
	static void SetMaximumLevel(int inLevel);
	// LOD bias: above 1, finer levels are visible from farther away.
	static float Bias();
	static void SetBias(float inBias);

	// Returns the level for the camera, or -1 if the object is too small for any.
	int LevelFor(const Camera& inCamera) const;

	// For the device, before the camera renders: hides the renderers of all other levels.
	static void Apply(const Camera& inCamera);
	// For the device, before it renders shadows: shows the coarsest levels only.
	static void ApplyCoarsest();

	static void Describe(TypeDescription& outType);

private:
	void Show(int inLevel) const;

	std::vector<Level> m_Levels;
	float m_Size = 1.0f;
};

} // namespace engine
