// Fills a panel: sorts what is for sale, and writes the prices.
var goods = {noodles: {price: 12, num: 3}, tea: {price: 4, num: 0}, lamp: {price: 120, num: 1}};

function Line(name, item) {
  var text = name + ' ' + item.price;
  try {
    if (item.num == 0) { nobody.sells(); }
    text += ' x' + item.num;
  } catch (e) {
    text += ' (gone)';
  } finally {
    text = '<b>' + text + '</b>';
  }
  return text;
}

function main() {
  var lines = [];
  for (var name in goods) { lines.push(Line(name, goods[name])); }
  lines.sort();
  var dear = 0;
  while (dear < lines.length && lines[dear].indexOf('120') < 0) { dear++; }
  return lines.join('\n') + dear;
}
