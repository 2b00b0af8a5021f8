// One function for each painted background.
#pragma once

#include "resources/art/scenery/canvas.h"

// Declares the painters that main.cpp holds in its table; they share one signature so that a plain
// function pointer can call them, with the canvas and film settings passed in by reference.
void paint_deep_nebula(Canvas& canvas, Film& film);
void paint_twilight_planet(Canvas& canvas, Film& film);
void paint_dune_dusk(Canvas& canvas, Film& film);
void paint_frost_pass(Canvas& canvas, Film& film);
void paint_swarm_horizon(Canvas& canvas, Film& film);
void paint_torch_hall(Canvas& canvas, Film& film);
void paint_moonlit_wood(Canvas& canvas, Film& film);
void paint_war_standard(Canvas& canvas, Film& film);
void paint_ringed_giant(Canvas& canvas, Film& film);
void paint_amber_drift(Canvas& canvas, Film& film);
void paint_ice_moon(Canvas& canvas, Film& film);
void paint_lake_keep(Canvas& canvas, Film& film);
