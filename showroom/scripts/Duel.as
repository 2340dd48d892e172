class Duel {                       // a level: won when three have fallen
  var stage; var fallen = 0;
  function gameClass() { return "GameCopyFightUI"; }
  function GetGameInfo() { return {id: "duel"}; }          // and all else that a level has
  function Init(stage) { this.stage = stage; stage.addEventListener(WorldEvent.DIE, onDie); }
  function onDie(event) {
    if (event.data.target != event.data.uid) { fallen++; }
    if (fallen == 3) { stage.DoActionArr([{type: "win"}], event.data); }
  }
}
