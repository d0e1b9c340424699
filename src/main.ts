import 'vant/lib/index.css'
import './styles/base.css'
import './styles/look.css'
import { start } from './app/start'

start()
