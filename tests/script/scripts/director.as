// Decides what happens in a level: who comes next, and when it is won.
var wave = 0;
var waves = [{who: ['thug', 'thug'], after: 30}, {who: ['boxer'], after: 90}, {who: [], after: 0}];
var log = [];

function OnFrame(frame) {
  if (wave >= waves.length) { return false; }
  var next = waves[wave];
  if (frame < next.after) { return true; }
  for each (var name in next.who) {
    switch (name) {
      case 'thug': log.push('a thug comes'); break;
      case 'boxer': log.push('now the boxer');
      default: log.push('!');
    }
  }
  wave++;
  return wave < waves.length || next.who.length > 0;
}

function main() {
  for (var frame = 0; OnFrame(frame); frame += 10) {
    if (frame > 1000) { break; }
  }
  return log.join('; ') + ' ' + wave;
}
