// shaders.h
// The sources of the 3D programs. Each is one text with switches ("#define"), so that all its forms
// can be built at start-up.
//
// They are written for cards and for software renderers alike. The latter run both sides of an "if"
// and each loop at least once, and shade what is hidden when edges are smooth. So what is rare has
// forms of its own, and the light of scenery is reckoned by vertex.
#pragma once

namespace platform::draw3d::shaders {

// Stands before every other text but those of the overlay: the uniform blocks.
extern const char* const kBlocks;

// Everything that stands in the scene. Switches: SKINNED, and OUTLINE (pushed outwards) or SHADOW
// (seen from the light).
extern const char* const kPiece;

// A surface. Switches, each with all those before it: LIT, SHADOWED, SHINY, CHANGED, FULL (as
// `Finish` has them); BY_VERTEX for those before SHINY.
extern const char* const kSurface;
extern const char* const kOutline;
extern const char* const kXRay;
extern const char* const kShadow;

// Particles: their corners come placed in the scene. Switch: SCROLLS (the picture wraps in its part).
extern const char* const kParticles;
extern const char* const kParticle;

// Lays a finished picture over what is there.
extern const char* const kOverlayCorners;
extern const char* const kOverlay;

}  // namespace platform::draw3d::shaders
