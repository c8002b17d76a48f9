#pragma once

#include "tests/support/TestWorld.h"

// A prologue, a chapter of four missions, a gate that asks for 10 stars and a patrol, and a chapter of two. Tests of
// rules that count missions play it, so that they go on to hold when the game gets another mission. The hub reads it
// when it is first asked for, so call this before.
inline void UseSmallCampaign(TestWorld& world) {
    world.AddFile("data/GameData.xml", R"(<GameData>
        <Chapter ID="Prologue" Available="1"><Level ID="FD01"/></Chapter>
        <Chapter ID="Chapter01" Available="1"><Level ID="RS01"/><Level ID="RS02"/><Level ID="RS03"/><Level ID="RS04"/></Chapter>
        <Chapter ID="Chapter02" Available="1" MedalsRequired="10" PatrolsRequired="1"><Level ID="HB01"/><Level ID="HB02"/></Chapter>
        <Chapter ID="Patrols" Available="1" Patrol="1"><Level ID="PL01"/></Chapter>

        <Level ID="FD01" Env="FD01"><Challenge ID="Story" Gameplay="Story" EnemyLevel="1" SpecialMission="Prologue"/></Level>
        <Level ID="RS01" Env="RS01">
          <Challenge ID="Story" Gameplay="Story" EnemyLevel="1"/>
          <Challenge ID="Kill" Gameplay="Hunt" EnemyLevel="3"/>
          <Challenge ID="Time" Gameplay="Blitz" EnemyLevel="6"/>
        </Level>
        <Level ID="RS02" Env="RS02">
          <Challenge ID="Story" Gameplay="Story" EnemyLevel="2"/>
          <Challenge ID="Protect" Gameplay="Bulwark" EnemyLevel="4"/>
          <Challenge ID="Kill" Gameplay="Hunt" EnemyLevel="7"/>
        </Level>
        <Level ID="RS03" Env="RS03" IsMeleeEnemies="1">
          <Challenge ID="Story" Gameplay="Story" EnemyLevel="3"><Conditions Rendblade="6"/></Challenge>
          <Challenge ID="Time" Gameplay="Blitz" EnemyLevel="5"/>
        </Level>
        <Level ID="RS04" Env="RS04">
          <Challenge ID="Story" Gameplay="Story" EnemyLevel="4"/>
          <Challenge ID="Kill" Gameplay="Hunt" EnemyLevel="6"/>
        </Level>
        <Level ID="HB01" Env="HB01"><Challenge ID="Story" Gameplay="Story" EnemyLevel="6"/></Level>
        <Level ID="HB02" Env="HB02"><Challenge ID="Story" Gameplay="Story" EnemyLevel="8"/></Level>
        <Level ID="PL01" Env="[RSPatrol]"><Challenge ID="Patrol" Gameplay="Patrol"/></Level>
        <Level ID="RS09" Env="RS09"><Challenge ID="Story" Gameplay="Story"/></Level>
        <Level ID="RS09A" Env="RS09A"><Challenge ID="Story" Gameplay="Story"/></Level>

        <Access UnlockAt="RS01" Feature="BackOutOfMissionDetails"/>
        <Access UnlockAt="RS02" Feature="Wargear"/>
        <Access UnlockAt="RS02" Feature="Patrols"/>
        <Access UnlockAt="RS03" Feature="Crafting"/>
        <Access UnlockAt="RS03" Feature="SubMissionsSlot1"/>
        <Access UnlockAt="RS04" Feature="FullCrafting"/>
        <Access UnlockAt="HB01" Feature="CraftingUpgrade"/>
        <Access UnlockAt="HB01" Feature="SubMissionsSlot2"/>
        <Access UnlockAt="HB02" Feature="SubMissionsSlot3"/>
        <Access UnlockAt="HB02" Feature="SubMissionsSlot4"/>
        <Access UnlockAt="HB02" Feature="Multiplayer"/>
        <PatrolEnvironment EnvID="RS" Env="RS"/></GameData>)");
}
