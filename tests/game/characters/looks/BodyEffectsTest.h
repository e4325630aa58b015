#pragma once

#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

#include "tests/support/TemplateText.h"

constexpr const char* BODY =
    R"(<Object name="Body"><ObjectStatusWrapper/><Object name="Skin"><MeshRenderer Material="Skin"/></Object>
	<OutlineMesh><m_Meshes><Item>Skin</Item></m_Meshes></OutlineMesh></Object>)";

inline engine::SceneObject& MakeBody()
{
	engine::Storage::Write("Skin.material",
	                       R"(<Material Shader="Lit"><Floats><Item Name="_Cutoff" Value="0"/></Floats></Material>)");
	return *MakeTemplate("Body", BODY).Instantiate();
}

inline std::shared_ptr<engine::Material> SkinOf(const engine::SceneObject& inBody)
{
	return inBody.Find("Skin")->GetComponent<engine::Renderer>()->SharedMaterial();
}
