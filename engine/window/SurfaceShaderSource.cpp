#include "engine/window/ShaderSource.h"

namespace engine
{

const std::string_view ShaderSource::VERSION = "#version 300 es\n";

const std::string_view ShaderSource::HEAD = R"(
precision highp float;
precision highp int;
precision highp sampler2DShadow;
precision highp sampler2DArray;

layout(std140) uniform View
{
	mat4 u_ViewProjection;
	mat4 u_WorldToShadow;
	vec4 u_Eye; // w: seconds
	vec4 u_SunDirection; // towards the sun
	vec4 u_SunColor;
	vec4 u_AmbientTop;
	vec4 u_AmbientBottom;
	vec4 u_FogColor;
	vec4 u_Fog; // start, 1 / length, maximum number of lights on a surface
	vec4 u_SkyTop;
	vec4 u_SkyBottom;
	vec4 u_LightPlaces[16]; // w: 1 / range squared
	vec4 u_LightColors[16]; // w: cosine of the cone's edge, below -1 for a point light
	vec4 u_LightDirections[16]; // w: 1 / width of the cone's soft edge
	vec4 u_RimColor;
	vec4 u_Grade; // factor, offset, saturation
	vec4 u_ProbeMins[16];
	vec4 u_ProbeMaxs[16];
	vec4 u_ProbeOrigins[16]; // where their panoramas were taken
};

vec3 LightFrom(uint inLight, vec3 inPlace, vec3 inNormal)
{
	vec3 way = u_LightPlaces[inLight].xyz - inPlace;
	float squared = dot(way, way);
	float near = max(1.0 - squared * u_LightPlaces[inLight].w, 0.0);
	vec3 direction = way * inversesqrt(squared);
	float facing = max(dot(inNormal, direction) * 0.8 + 0.2, 0.0);
#ifdef SPOTS
	float cone = dot(-direction, u_LightDirections[inLight].xyz) - u_LightColors[inLight].w;
	facing *= clamp(cone * u_LightDirections[inLight].w, 0.0, 1.0);
#endif
	return u_LightColors[inLight].rgb * (near * near * facing);
}

vec3 LightFromAll(uvec4 inLights, vec3 inPlace, vec3 inNormal)
{
	vec3 light = vec3(0.0);
	// The limit is always 4. As a uniform it keeps compilers from unrolling the loop, which halves the compile time.
	for (int i = 0; i < int(u_Fog.z) && inLights[i] != 255u; ++i)
	{
		light += LightFrom(inLights[i], inPlace, inNormal);
	}
	return light;
}

// Tone mapping with a soft shoulder for highlights, then gamma encoding (2.0).
vec3 ToneMap(vec3 inLight)
{
	vec3 mapped = inLight * (1.9 * inLight + 0.55) / (inLight * (1.85 * inLight + 0.75) + 0.6);
#ifndef LIGHTMAPPED
	// Compressing the channels separately shifts the hue: orange paint would turn yellow in the sun. The more red
	// dominates, the more of the hue is kept. Maps are painted for the shifted colours.
	float low = min(inLight.g, inLight.b);
	float mappedLow = min(mapped.g, mapped.b);
	vec2 hue = mappedLow + (inLight.gb - low) * ((mapped.r - mappedLow) / max(inLight.r - low, 0.0001));
	mapped.gb = mix(mapped.gb, hue, max(1.0 - max(inLight.g, inLight.b) / max(inLight.r, 0.0001), 0.0));
#endif
	return sqrt(mapped);
}

// Colour grading, for when post-processing is disabled.
vec3 Graded(vec3 inColor)
{
	vec3 grey = vec3(dot(inColor, vec3(0.3, 0.59, 0.11)));
	return mix(grey, inColor, u_Grade.z) * u_Grade.x + u_Grade.y;
}

#if defined(MIRRORS) || defined(VERTEX_MIRRORS)
uniform sampler2DArray u_Panoramas;

// Parallax-corrected reflection: the probe's panorama is projected onto the box of its room.
vec3 Mirror(uint inRoom, vec3 inPlace, vec3 inWay, float inBlur)
{
	vec3 walls = mix(u_ProbeMins[inRoom].xyz, u_ProbeMaxs[inRoom].xyz, step(0.0, inWay));
	vec3 reach = (walls - inPlace) / inWay;
	vec3 seen = normalize(inPlace + inWay * max(min(reach.x, min(reach.y, reach.z)), 0.0) - u_ProbeOrigins[inRoom].xyz);
	vec2 uv = vec2(atan(seen.x, seen.z) * 0.15915494, asin(seen.y) * 0.31830989) + 0.5;
	vec3 light = textureLod(u_Panoramas, vec3(uv, float(inRoom)), inBlur).rgb;
	return light * light * 4.0;
}

// Metal mostly reflects, tinted by its albedo; gloss adds a clear coat that reflects most at flat angles (Fresnel).
vec3 Polish(vec3 inColor, vec3 inAlbedo, vec4 inFinish, vec3 inMirrored, float inEdge)
{
	vec3 color = mix(inColor, inColor * 0.45 + inMirrored * inAlbedo * 1.3, inFinish.y);
	return color + inMirrored * inFinish.x * (0.035 + 0.5 * inEdge * inEdge);
}
#endif
)";

const std::string_view ShaderSource::SURFACE_VERTEX = R"(
layout(location = 0) in vec3 a_Position;
layout(location = 1) in vec3 a_Normal;
layout(location = 2) in vec4 a_Uv; // xy: texture, zw: lightmap
layout(location = 3) in vec4 a_Color;
layout(location = 4) in uvec4 a_Bones; // two bones, weight of the first, material's tint
layout(location = 5) in vec4 a_Finish; // gloss, metalness, emission, ambient occlusion
layout(location = 6) in vec4 a_Row0;
layout(location = 7) in vec4 a_Row1;
layout(location = 8) in vec4 a_Row2;
layout(location = 9) in vec4 a_InstanceColor;
layout(location = 10) in vec4 a_Emission;
layout(location = 11) in uvec4 a_Lights;
layout(location = 12) in vec4 a_AmbientRed; // irradiance is the dot product with (normal, 1)
layout(location = 13) in vec4 a_AmbientGreen;
layout(location = 14) in vec4 a_AmbientBlue;
layout(location = 15) in uint a_ReflectionProbe;

// Meshes that are drawn twice, such as a cloak and its glow, must have the same depth both times.
invariant gl_Position;

uniform vec4 u_Extra[4];
uniform vec4 u_TextureArea; // offset, scale
uniform mat4 u_Projector;

#ifdef SKINNED
layout(std140) uniform Bones
{
	vec4 u_Bones[1024];
};
#endif

#ifdef LIT
out vec3 v_Shade; // all light except the sun's
out vec3 v_Sun;   // light of the sun, without shadows
#endif
#if defined(LIGHTS) || defined(SHINY)
out vec3 v_World;
out vec3 v_Normal;
#endif
out vec4 v_Color;
out vec2 v_FogAndGlow;
#ifdef TEXTURED
out vec2 v_Uv;
#endif
#ifdef CUTOUT
out vec2 v_Cut;
#endif
#ifdef SHADOWS
out vec3 v_Shadow;
#endif
#ifdef VERTEX_SHADOWS
uniform sampler2DShadow u_ShadowMap;
#endif
#ifdef LIGHTS
flat out uvec4 v_Lights;
#endif
#ifdef LIGHTMAPPED
out vec2 v_LightmapUv;
#endif
#ifdef MIRRORS
out vec4 v_Finish;
flat out uint v_ReflectionProbe;
#endif
#ifdef PROJECTED
out vec4 v_Picture;
#endif

void main()
{
	vec4 position = vec4(a_Position, 1.0);
#ifdef SKINNED
	ivec2 bones = int(a_Row0.x) + ivec2(a_Bones.xy) * 3;
	float first = float(a_Bones.z) / 255.0;
	vec4 row0 = mix(u_Bones[bones.y], u_Bones[bones.x], first);
	vec4 row1 = mix(u_Bones[bones.y + 1], u_Bones[bones.x + 1], first);
	vec4 row2 = mix(u_Bones[bones.y + 2], u_Bones[bones.x + 2], first);
#else
	vec4 row0 = a_Row0;
	vec4 row1 = a_Row1;
	vec4 row2 = a_Row2;
#endif
	vec3 world = vec3(dot(row0, position), dot(row1, position), dot(row2, position));
	// Exact for normals along an axis of the mesh, even with a non-uniform scale; close enough for the others.
	vec3 normal = normalize(vec3(dot(row0.xyz, a_Normal), dot(row1.xyz, a_Normal), dot(row2.xyz, a_Normal)));
#if defined(OUTLINE) && !defined(FILL)
	world += normal * u_Extra[2].x;
#endif
	gl_Position = u_ViewProjection * vec4(world, 1.0);
#ifdef HELD
	// The weapon in hand has its own field of view. It is compressed into the front of the depth range: the camera gets
	// so close to pillars and frames that they would hide parts of it.
	gl_Position.xy *= u_Extra[0].z;
	// The camera's near plane doesn't cut it either: scopes are closer to the eye.
	const float NEAR = 0.05;
	gl_Position.z = -gl_Position.w + 2.0 * pow(u_Extra[0].w, 16.0) * (gl_Position.w - NEAR);
#endif
#ifdef ADDED_LIGHT
	vec3 color = a_InstanceColor.rgb;
#else
	vec3 color = a_Color.rgb * mix(vec3(1.0), a_InstanceColor.rgb, float(a_Bones.w) / 255.0);
#endif
#ifdef DYED
	// Replaces the vertex colour, except in the upper left quarter of the texture. Bright edges stay a little brighter.
	if (a_Uv.x > 0.5 || a_Uv.y < 0.5)
	{
		color = vec3(0.7 + 0.17 * (color.r + color.g + color.b));
	}
#endif
	v_Color = vec4(color * color, a_InstanceColor.a * a_Color.a);
	v_FogAndGlow = vec2((gl_Position.w - u_Fog.x) * u_Fog.y, max(a_Emission.a, a_Finish.z * 0.6));
	vec3 emission = a_Emission.rgb * a_Emission.rgb + v_Color.rgb * (a_Finish.z * 5.0);
#ifdef ADDED_LIGHT
	emission += v_Color.rgb * a_Color.rgb * a_Color.rgb;
#endif
#ifdef LIT
#ifdef VERTEX_MIRRORS
	vec3 toEye = normalize(u_Eye.xyz - world);
	float edge = 1.0 - abs(dot(normal, toEye));
	// Only glossy metal has sharper reflections per vertex: interpolated across a puddle or a floor, they look like a bump.
	float blur = 6.0 - 3.0 * a_Finish.x * a_Finish.y;
	vec3 mirrored = Mirror(a_ReflectionProbe, world, reflect(-toEye, normal), blur) * a_Finish.w;
	emission += Polish(vec3(0.0), v_Color.rgb, a_Finish, mirrored, edge * edge);
	v_Color.rgb *= 1.0 - 0.55 * a_Finish.y;
#endif
	// Meshes have few, flat faces, so sunlight and ambient light per vertex look the same as per pixel.
	v_Shade = emission;
	v_Sun = v_Color.rgb * u_SunColor.rgb * max(dot(normal, u_SunDirection.xyz), 0.0);
#ifndef LIGHTMAPPED
	vec4 side = vec4(normal, 1.0);
	vec3 around = vec3(dot(a_AmbientRed, side), dot(a_AmbientGreen, side), dot(a_AmbientBlue, side));
	v_Shade += v_Color.rgb * max(around, 0.0) * a_Finish.w;
#endif
#ifdef VERTEX_LIGHTS
	v_Shade += v_Color.rgb * LightFromAll(a_Lights, world, normal);
#endif
#else
	v_Color.rgb += emission;
#endif
#if defined(LIGHTS) || defined(SHINY)
	v_World = world;
	v_Normal = normal;
#endif
#ifdef CUTOUT
	// The dissolve pattern is in mesh space, so that it moves with the object.
	vec3 facing = abs(a_Normal);
	v_Cut = 1.7 * (facing.y > max(facing.x, facing.z) ? a_Position.xz
	                                                  : vec2(facing.x > facing.z ? a_Position.z : a_Position.x, a_Position.y));
#ifndef SHINE
	if (dot(u_Extra[3].xyz, u_Extra[3].xyz) > 0.5)
	{
		v_Cut = vec2(dot(u_Extra[3], vec4(world, 1.0)));
	}
#endif
#endif
#ifdef TEXTURED
#ifdef WORLD_UV
	vec3 away = abs(normal);
	vec2 uv = away.y > max(away.x, away.z) ? world.xz : vec2(away.x > away.z ? world.z : world.x, world.y);
#else
	vec2 uv = a_Uv.xy;
#endif
	v_Uv = uv * u_TextureArea.zw + u_TextureArea.xy;
#endif
#if defined(SHADOWS) || defined(VERTEX_SHADOWS)
	// Offset along the normal, against shadow acne.
	vec3 shadow = (u_WorldToShadow * vec4(world + normal * 0.04, 1.0)).xyz * 0.5 + 0.5;
#ifdef SHADOWS
	v_Shadow = shadow;
#elif defined(LIT)
	v_Sun *= texture(u_ShadowMap, shadow);
#endif
#endif
#ifdef LIGHTS
	v_Lights = a_Lights;
#endif
#ifdef LIGHTMAPPED
	v_LightmapUv = a_Uv.zw;
#endif
#ifdef MIRRORS
	v_Finish = a_Finish;
	v_ReflectionProbe = a_ReflectionProbe;
#endif
#ifdef PROJECTED
	v_Picture = u_Projector * vec4(world, 1.0);
#endif
#if defined(PROJECTED) || defined(COAT)
	gl_Position.z -= gl_Position.w * 1e-4;
#endif
}
)";

const std::string_view ShaderSource::SURFACE_FRAGMENT = R"(
#ifdef LIT
in vec3 v_Shade;
in vec3 v_Sun;
#endif
#if defined(LIGHTS) || defined(SHINY)
in vec3 v_World;
in vec3 v_Normal;
#endif
in vec4 v_Color;
in vec2 v_FogAndGlow;
#ifdef TEXTURED
in vec2 v_Uv;
#endif
#ifdef CUTOUT
in vec2 v_Cut;
#endif
#ifdef SHADOWS
in vec3 v_Shadow;
uniform sampler2DShadow u_ShadowMap;
#endif
#ifdef LIGHTS
flat in uvec4 v_Lights;
#endif
#ifdef LIGHTMAPPED
in vec2 v_LightmapUv;
uniform sampler2D u_Lightmap0;
#endif
#ifdef BLENDED_LIGHT
uniform sampler2D u_Lightmap1;
uniform sampler2D u_Lightmap2;
uniform sampler2D u_Lightmap3;
uniform sampler2D u_Lightmap4;
uniform float u_LightmapWeights[5];
#endif
#ifdef MIRRORS
in vec4 v_Finish;
flat in uint v_ReflectionProbe;
#endif
#ifdef PROJECTED
in vec4 v_Picture;
#endif
uniform sampler2D u_MainTexture;
uniform sampler2D u_CutoffTexture;
uniform vec4 u_Extra[4];
out vec4 o_Color;

#ifdef SHADOWS
float SampleShadowMap()
{
#ifdef SOFT_SHADOWS
	vec2 texel = 1.0 / vec2(textureSize(u_ShadowMap, 0));
	float sum = texture(u_ShadowMap, v_Shadow + vec3(-0.9, -0.4, 0.0) * vec3(texel, 0.0)) +
	            texture(u_ShadowMap, v_Shadow + vec3(0.4, -0.9, 0.0) * vec3(texel, 0.0)) +
	            texture(u_ShadowMap, v_Shadow + vec3(0.9, 0.4, 0.0) * vec3(texel, 0.0)) +
	            texture(u_ShadowMap, v_Shadow + vec3(-0.4, 0.9, 0.0) * vec3(texel, 0.0));
	return sum * 0.25;
#else
	return texture(u_ShadowMap, v_Shadow);
#endif
}
#endif

#ifdef LIGHTMAPPED
vec3 BakedLight(vec4 inTexel)
{
	return inTexel.rgb * inTexel.rgb * 4.0;
}
#endif

void main()
{
#ifdef DEPTH_ONLY
	return;
#endif
#ifdef PROJECTED
	vec3 place = v_Picture.xyz / v_Picture.w;
	if (v_Picture.w <= 0.0 || any(greaterThan(abs(place), vec3(1.0))))
	{
		discard;
	}
	// Projected textures are small; four samples soften their edges.
	vec2 middle = place.xy * 0.5 + 0.5;
	vec2 step = 0.8 / vec2(textureSize(u_MainTexture, 0));
	vec4 slide = texture(u_MainTexture, middle + step) + texture(u_MainTexture, middle - step) +
	             texture(u_MainTexture, middle + vec2(step.x, -step.y)) +
	             texture(u_MainTexture, middle - vec2(step.x, -step.y));
	// Ambient light remains in the darkest shadow, which fades out towards the far end and the sides.
	float dark = slide.r * slide.a * 0.0625 * u_Extra[0].x * 0.5;
	vec3 inside = clamp(vec3(4.0, 4.0, 2.0) * (1.0 - vec3(abs(place.xy), place.z)), 0.0, 1.0);
	o_Color = vec4(vec3(1.0 - dark * inside.x * inside.y * inside.z), 1.0);
	return;
#endif
#ifdef OUTLINE
	// Fades out close to the camera, where it would cover the whole image. Even then it marks the stencil buffer.
	float isFar = clamp(4.0 / gl_FragCoord.w - 4.0 * u_Extra[2].y, 0.0, 1.0);
#endif
#ifdef FILL
	o_Color = vec4(sqrt(u_Extra[3].rgb), u_Extra[3].a * isFar);
	return;
#elif defined(OUTLINE)
	o_Color = vec4(sqrt(u_Extra[1].rgb), u_Extra[1].a * isFar);
	return;
#elif defined(SILHOUETTE)
	o_Color = vec4(sqrt(u_Extra[1].rgb), u_Extra[1].a);
	return;
#endif
	float alpha = v_Color.a;
	float glow = v_FogAndGlow.y;
#if defined(LIGHTS) || defined(SHINY)
	vec3 normal = normalize(v_Normal);
#endif
#ifdef LIT
#ifdef LIGHTMAPPED
	vec4 baked = texture(u_Lightmap0, v_LightmapUv);
	vec3 still = BakedLight(baked);
#endif
#ifdef BLENDED_LIGHT
	still *= u_LightmapWeights[0];
	still += BakedLight(texture(u_Lightmap1, v_LightmapUv)) * u_LightmapWeights[1];
	still += BakedLight(texture(u_Lightmap2, v_LightmapUv)) * u_LightmapWeights[2];
	still += BakedLight(texture(u_Lightmap3, v_LightmapUv)) * u_LightmapWeights[3];
	still += BakedLight(texture(u_Lightmap4, v_LightmapUv)) * u_LightmapWeights[4];
#endif
	float sun = 1.0;
#ifdef SHADOWS
	sun = SampleShadowMap();
#ifdef BAKED_SUN
	// Beyond the shadow map, the lightmap's shadow mask takes over.
	vec2 off = abs(v_Shadow.xy * 2.0 - 1.0);
	sun = mix(sun, baked.a, smoothstep(0.85, 1.0, max(off.x, off.y)));
	// Just below ceilings and sills, the shadow map leaks jagged sunlight, which the shadow mask removes.
	sun *= smoothstep(0.0, 0.2, baked.a);
#endif
#elif defined(BAKED_SUN)
	// Sharpens the edges of sunlit areas, since the texels of lightmaps are large.
	sun = clamp(baked.a * 2.5 - 0.75, 0.0, 1.0);
#endif
	vec3 color = v_Shade + v_Sun * sun;
#ifdef LIGHTMAPPED
	color += v_Color.rgb * still;
#endif
#ifdef LIGHTS
	color += v_Color.rgb * LightFromAll(v_Lights, v_World, normal);
#endif
#else
	vec3 color = v_Color.rgb;
#endif
	vec3 albedo = v_Color.rgb;
#ifdef TEXTURED
	vec4 texel = texture(u_MainTexture, v_Uv);
	color *= texel.rgb * texel.rgb;
	albedo *= texel.rgb * texel.rgb;
	alpha *= texel.a;
#endif
#ifdef CUTOUT
	float left = texture(u_CutoffTexture, v_Cut).r - u_Extra[0].y;
#ifndef SHINE
	// A plane cuts straight through the whole mesh, instead of the pattern.
	left = dot(u_Extra[3].xyz, u_Extra[3].xyz) > 0.5 ? v_Cut.x : left;
#endif
	if (left <= 0.0)
	{
		discard;
	}
	float edgeGlow = (1.0 - clamp(left * 12.0, 0.0, 1.0)) * step(0.001, u_Extra[0].y);
	color += u_Extra[1].rgb * edgeGlow;
	glow = max(glow, edgeGlow * 0.5);
#endif
#ifdef SHINY
	vec3 toEye = normalize(u_Eye.xyz - v_World);
	float edge = 1.0 - abs(dot(normal, toEye));
	edge *= edge;
#ifdef MIRRORS
	vec4 finish = vec4(max(v_Finish.x, u_Extra[0].x), v_Finish.yzw);
	vec3 way = reflect(-toEye, normal);
	// A small curved surface may reflect half of the room in one pixel, which then needs a coarser mip level.
	float swing = max(length(dFdx(way)), length(dFdy(way)));
	float blur = max((1.0 - finish.x) * 6.0, log2(swing * 200.0 + 1e-3));
	// Walls and ceilings have neither gloss nor metal.
	if (finish.x + finish.y > 0.0)
	{
		color = Polish(color, albedo, finish, Mirror(v_ReflectionProbe, v_World, way, blur) * finish.w, edge);
	}
	float glint = pow(max(dot(way, u_SunDirection.xyz), 0.0), 20.0) * finish.x * 0.5;
	color += u_SunColor.rgb * (sun * glint) * mix(vec3(0.25), albedo * 2.0, finish.y);
#ifndef LIGHTMAPPED
	// Rim light from above, so that characters and pickups stand out.
	color += (albedo * 0.8 + 0.05) * u_RimColor.rgb * (edge * max(normal.y * 0.6 + 0.5, 0.0) * finish.w);
#endif
#elif defined(GLOSS)
	float shine = max(dot(normal, normalize(toEye + u_SunDirection.xyz)), 0.0);
	shine *= shine;
	shine *= shine;
	shine *= shine;
	shine *= shine;
	color += u_Extra[0].x * (u_SunColor.rgb * (shine * sun) + u_AmbientTop.rgb * edge * 0.5);
#endif
#ifdef RIM
	color += u_Extra[2].rgb * edge;
#endif
#ifdef GLASS
	alpha = mix(alpha, 1.0, edge * edge * 0.8);
#endif
#ifdef SHINE
	float band = fract((v_World.x + v_World.y + v_World.z) * 0.5 - u_Eye.w * u_Extra[3].w);
	color += u_Extra[3].rgb * smoothstep(0.9, 1.0, band);
#endif
#endif
#ifdef LIT
	color = ToneMap(color);
#else
	color = sqrt(color);
#endif
#ifdef FOG
	float fog = clamp(v_FogAndGlow.x, 0.0, 1.0);
	color = mix(color, sqrt(u_FogColor.rgb), fog);
	glow *= 1.0 - fog;
#endif
	color = Graded(color);
#ifdef SEE_THROUGH
	o_Color = vec4(color, alpha);
#else
	o_Color = vec4(color, glow);
#endif
}
)";

} // namespace engine
